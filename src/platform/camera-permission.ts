import { useCameraPermissions as usePermissionsOfKit } from 'expo-camera';
import { useEffect } from 'react';
import { onComingBack } from './app-front';

/** The kit reads it once, and would not hear of a camera that has been allowed in the phone's settings meanwhile. */
export const useCameraPermissions: typeof usePermissionsOfKit = (options) => {
  const permission = usePermissionsOfKit(options);
  const [, , read] = permission;
  useEffect(() => onComingBack(() => void read().catch(() => {})), [read]);
  return permission;
};
