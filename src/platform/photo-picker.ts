import { fitWithin } from './fit-within';
import { type PickedImage, READABLE_PX } from './images';
import { type PhotoSource, photoFileFromBefore, pickPhotoFile, withJpeg } from './photo-picker-shared';

export { askForCamera, askForPhotos, type PhotoSource } from './photo-picker-shared';

/** One photo with its content; null when the user changes their mind. */
export const openPhoto = async (source: PhotoSource): Promise<PickedImage | null> =>
  fitted(await pickPhotoFile(source));

/** A photo that came after Android had ended the app, as it does on small phones while another one takes it. */
export const photoFromBefore = async (): Promise<PickedImage | null> => fitted(await photoFileFromBefore());

const fitted = (photo: PickedImage | null) =>
  photo && fitWithin(photo, READABLE_PX) ? withJpeg(photo) : photo;
