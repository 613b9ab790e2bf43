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

/** How to resize an image so that no side is longer; undefined for one that fits. */
export function fitWithin({ width = 0, height = 0 }: { width?: number; height?: number }, longest: number) {
  if (Math.max(width, height) <= longest) return undefined;
  return width >= height ? { width: longest } : { height: longest };
}

export type JpegOptions = { crop?: Crop; resize?: { width?: number; height?: number }; quality: number };
