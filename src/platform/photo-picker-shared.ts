import * as ImagePicker from 'expo-image-picker';
import type { PickedImage } from './images';

export type PhotoSource = 'camera' | 'library';

export const askForCamera = async (): Promise<boolean> =>
  (await ImagePicker.requestCameraPermissionsAsync()).granted;
export const askForPhotos = async (): Promise<boolean> =>
  (await ImagePicker.requestMediaLibraryPermissionsAsync()).granted;

/** A photo that came after Android had ended the app, as it does on small phones while another one takes it. */
export async function photoFromBefore(): Promise<PickedImage | null> {
  const result = await ImagePicker.getPendingResultAsync();
  return (result && 'assets' in result && result.assets?.[0]) || null;
}

/** One photo with its content; null when the user changes their mind. */
export async function openPhoto(source: PhotoSource): Promise<PickedImage | null> {
  const open = source === 'camera' ? ImagePicker.launchCameraAsync : ImagePicker.launchImageLibraryAsync;
  const { assets } = await open({ mediaTypes: ['images'], quality: 0.8, base64: true, exif: true });
  return assets?.[0] ?? null;
}
