import { File } from 'expo-file-system';
import { ImageManipulator, SaveFormat } from 'expo-image-manipulator';
import type { JpegOptions } from './images-shared';

export * from './images-shared';

export const readBase64 = (uri: string): Promise<string> => new File(uri).base64();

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
