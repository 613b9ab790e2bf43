import { useEffect, useRef } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { useAppActive } from '@/platform/app-front';
import { QrCamera, useCameraPermissions } from '@/platform/qr-camera';
import { codeFromScan } from './code-from-scan';

/** From finding a code to moving on: long enough to see that something was found. */
export const SUCCESS_BEAT_MS = 450;

/** The camera permission; with `askOnOpen` the phone asks for it at once, where nobody has decided yet. */
export function useHouseQrPermission({ askOnOpen }: { askOnOpen: boolean }) {
  const [permission, request] = useCameraPermissions();
  const asked = useRef(false);
  useEffect(() => {
    if (!askOnOpen || asked.current || !permission) return;
    if (permission.granted || permission.status !== 'undetermined' || !permission.canAskAgain) return;
    asked.current = true;
    request().catch(() => {});
  }, [askOnOpen, permission, request]);
  return { permission, request };
}

type HouseQrCameraProps = {
  active: boolean;
  torch?: boolean;
  onCode: (code: string) => void;
  style?: StyleProp<ViewStyle>;
};

/** The camera, for as long as it is wanted and the app is in front. It tells of each house code once. */
export function HouseQrCamera({ active, torch, onCode, style }: HouseQrCameraProps) {
  const live = useAppActive() && active;
  return (
    <View style={[{ overflow: 'hidden' }, style]}>{live && <Live torch={torch} onCode={onCode} />}</View>
  );
}

function Live({ torch, onCode }: Pick<HouseQrCameraProps, 'torch' | 'onCode'>) {
  const last = useRef('');
  return (
    <QrCamera
      torch={torch}
      onScan={(text) => {
        if (!text || text === last.current) return;
        last.current = text;
        const code = codeFromScan(text);
        if (code) onCode(code);
      }}
    />
  );
}
