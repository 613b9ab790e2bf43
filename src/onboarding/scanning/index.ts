/** Reading the QR code of a house with the camera. */
export { CameraPermission } from './camera-permission';
export { HouseQrCamera, SUCCESS_BEAT_MS, useHouseQrPermission } from './house-qr-camera';
export { ScanCaption } from './scan-caption';
export { ScanFrame } from './scan-frame';
