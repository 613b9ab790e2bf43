import type * as phone from './photo-picker';
import { pickPhotoFile, withJpeg } from './photo-picker-shared';

export { askForCamera, askForPhotos, type PhotoSource } from './photo-picker-shared';

/** A browser hands over any file as it is; everything that follows expects a JPEG. */
export const openPhoto: typeof phone.openPhoto = async (source) => {
  const photo = await pickPhotoFile(source);
  return photo && withJpeg(photo);
};

/** Browsers end no page under a file chooser. */
export const photoFromBefore: typeof phone.photoFromBefore = async () => null;
