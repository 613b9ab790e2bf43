import * as ImagePicker from 'expo-image-picker';

/** An image as the phone's picker hands it over. */
export type PickedImage = {
  uri: string;
  width?: number;
  height?: number;
  base64?: string | null;
  exif?: Record<string, unknown> | null;
  mimeType?: string;
};

export type Crop = { originX: number; originY: number; width: number; height: number };

/** Lets the user choose one image; null when they change their mind. */
export async function pickImage(options: ImagePicker.ImagePickerOptions = {}): Promise<PickedImage | null> {
  const { assets } = await ImagePicker.launchImageLibraryAsync({ mediaTypes: ['images'], ...options });
  return assets?.[0] ?? null;
}

/** Longest side of a photo that is to be read: the small print of a long receipt stays clear. */
export const READABLE_PX = 3200;

export type JpegOptions = { crop?: Crop; resize?: { width?: number; height?: number }; quality: number };
