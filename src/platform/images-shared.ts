import { ImageManipulator, SaveFormat } from 'expo-image-manipulator';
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

type JpegOptions = { crop?: Crop; resize?: { width?: number; height?: number }; quality: number };

/** The image as a new JPEG file, cropped first and then resized. */
export async function saveJpeg(
  uri: string,
  { crop, resize, quality }: JpegOptions,
): Promise<{ uri: string; base64: string | null }> {
  const context = ImageManipulator.manipulate(uri);
  if (crop) context.crop(crop);
  if (resize) context.resize(resize);
  const image = await context.renderAsync();
  const saved = await image.saveAsync({ format: SaveFormat.JPEG, compress: quality, base64: true });
  return { uri: saved.uri, base64: saved.base64 ?? null };
}

/** Its content alone, in base64; null when the encoder gives nothing. */
export const encodeJpeg = async (uri: string, options: JpegOptions): Promise<string | null> =>
  (await saveJpeg(uri, options)).base64;
