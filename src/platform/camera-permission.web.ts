import { useCameraPermissions as usePermissionsOfKit } from 'expo-camera';
import { useEffect, useState } from 'react';
import type * as phone from './camera-permission';

/** The kit says that it can ask again where the browser won't, and that a camera may be used where there is none. */
export const useCameraPermissions: typeof phone.useCameraPermissions = (options) => {
  const [permission, ...ways] = usePermissionsOfKit(options);
  const hasCamera = useHasCamera();
  if (!permission || hasCamera === null) return [null, ...ways];
  const canAskAgain = hasCamera && permission.status !== 'denied';
  return [{ ...permission, canAskAgain, granted: hasCamera && permission.granted }, ...ways];
};

function useHasCamera(): boolean | null {
  const [hasCamera, setHasCamera] = useState<boolean | null>(null);
  useEffect(() => {
    // Pages without https have no devices at all.
    const devices = async () => (await navigator.mediaDevices?.enumerateDevices()) ?? [];
    devices().then(
      (all) => setHasCamera(all.some(({ kind }) => kind === 'videoinput')),
      () => setHasCamera(false),
    );
  }, []);
  return hasCamera;
}
