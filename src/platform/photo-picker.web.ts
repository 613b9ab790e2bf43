import { encodeJpeg } from './images';
import * as shared from './photo-picker-shared';

export * from './photo-picker-shared';

/** A browser hands over any file as it is; everything that follows expects a JPEG. */
export async function openPhoto(source: shared.PhotoSource): ReturnType<typeof shared.openPhoto> {
  const photo = await shared.openPhoto(source);
  const jpeg = photo && (await encodeJpeg(photo.uri, { quality: 0.8 }).catch(() => null));
  return photo && { ...photo, base64: jpeg ?? photo.base64 };
}
