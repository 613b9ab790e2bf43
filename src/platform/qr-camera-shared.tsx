import { CameraView } from 'expo-camera';
import { StyleSheet } from 'react-native';

export { useCameraPermissions } from './camera-permission';

type QrCameraProps = {
  torch?: boolean;
  /** Hears each QR code again and again while it is in view. */
  onScan: (text: string) => void;
};

/** The back camera, filling its box and reading QR codes. */
export const QrCamera = ({ torch = false, onScan }: QrCameraProps) => (
  <CameraView
    facing="back"
    enableTorch={torch}
    barcodeScannerSettings={{ barcodeTypes: ['qr'] }}
    onBarcodeScanned={({ data }) => onScan(data)}
    style={StyleSheet.absoluteFill}
  />
);
