import * as ImagePicker from 'expo-image-picker';
import { fitWithin } from './fit-within';
import { encodeJpeg, type PickedImage, READABLE_PX } from './images';

export type PhotoSource = 'camera' | 'library';

export const askForCamera = async (): Promise<boolean> =>
  (await ImagePicker.requestCameraPermissionsAsync()).granted;
export const askForPhotos = async (): Promise<boolean> =>
  (await ImagePicker.requestMediaLibraryPermissionsAsync()).granted;

/** What a picker gave after Android had ended the app under it. */
export async function photoFileFromBefore(): Promise<PickedImage | null> {
  const result = await ImagePicker.getPendingResultAsync();
  return (result && 'assets' in result && result.assets?.[0]) || null;
}

/** One photo as the picker gives it; null when the user changes their mind. */
export async function pickPhotoFile(source: PhotoSource): Promise<PickedImage | null> {
  const open = source === 'camera' ? ImagePicker.launchCameraAsync : ImagePicker.launchImageLibraryAsync;
  const { assets } = await open({ mediaTypes: ['images'], quality: 0.8, base64: true, exif: true });
  return assets?.[0] ?? null;
}

/** The photo with its content as a JPEG that the backend takes: those of large cameras are made smaller. */
export async function withJpeg(photo: PickedImage): Promise<PickedImage> {
  const resize = fitWithin(photo, READABLE_PX);
  const jpeg = await encodeJpeg(photo.uri, { resize, quality: 0.8 }).catch(() => null);
  return { ...photo, base64: jpeg ?? photo.base64 };
}
