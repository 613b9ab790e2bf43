/*
 * Saves a picture as a download, and offers the share sheet only where the browser can share
 * images.
 */
import type * as phone from './picture-sharing';
import { shareImage, sharesImages } from './share';

export const pictureTargets: typeof phone.pictureTargets = async () =>
  sharesImages() ? ['save', 'more'] : ['save'];

export const sharePicture: typeof phone.sharePicture = shareImage;

export const sendPicture: typeof phone.sendPicture = async () => false;

export const SAVED_TO = 'Downloads';

export const savePicture: typeof phone.savePicture = async (uri, name) => {
  const link = document.createElement('a');
  link.href = uri;
  link.download = name;
  link.click();
  // True says that the download was asked for, not that a file was saved.
  return true;
};
