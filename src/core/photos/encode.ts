import { WordedError } from '@/core/problems';
import { todayStr } from '@/money/dates';
import { fitWithin } from '@/platform/fit-within';
import { encodeJpeg, type PickedImage, readBase64 } from '@/platform/images';

/** Side of a square photo and longer side of an attachment, at most. */
const PHOTO_PX = 512;
const ATTACHMENT_PX = 1600;

const UNREADABLE = 'Could not read that photo.';

/** The encoder answers nothing, or fails with something that is no error, for a file that is no picture. */
async function readable(...picture: Parameters<typeof encodeJpeg>): Promise<string> {
  const encoded = await encodeJpeg(...picture).catch(() => null);
  if (!encoded) throw new WordedError(UNREADABLE);
  return encoded;
}

/** The centred square of a picked image, for faces. */
export async function squarePhotoBase64({ uri, width, height }: PickedImage): Promise<string> {
  const side = width && height ? Math.min(width, height) : null;
  const encoded = await readable(uri, {
    crop:
      side && width && height
        ? {
            originX: Math.floor((width - side) / 2),
            originY: Math.floor((height - side) / 2),
            width: side,
            height: side,
          }
        : undefined,
    resize: side
      ? { width: Math.min(side, PHOTO_PX), height: Math.min(side, PHOTO_PX) }
      : { width: PHOTO_PX },
    quality: 0.82,
  });
  return encoded;
}

/** The whole picked image within bounds, for receipts and other attachments. */
export const attachmentPhotoBase64 = (image: PickedImage): Promise<string> =>
  readable(image.uri, { resize: fitWithin(image, ATTACHMENT_PX), quality: 0.8 });

export const pickedImageBase64 = async (image: PickedImage): Promise<string> =>
  image.base64 || readBase64(image.uri);

/** The day on which a photo was taken, as its EXIF fields tell; null when they don't, or tell of the future. */
export function photoTakenDate(exif: Record<string, unknown> | null | undefined): string | null {
  const taken = exif?.DateTimeOriginal ?? exif?.DateTimeDigitized ?? exif?.DateTime;
  const [, year, month, day] = /^(\d{4}):(\d{2}):(\d{2})/.exec(typeof taken === 'string' ? taken : '') ?? [];
  if (!year) return null;
  const date = new Date(Date.UTC(Number(year), Number(month) - 1, Number(day)));
  const text = `${year}-${month}-${day}`;
  const isReal = !Number.isNaN(date.getTime()) && date.toISOString().startsWith(text);
  return isReal && text <= todayStr() ? text : null;
}
