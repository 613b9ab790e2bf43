import {
  type PictureTarget,
  SAVED_TO,
  savePicture,
  sendPicture,
  sharePicture,
} from '@/platform/picture-sharing';
import { shareText } from '@/platform/share';
import { showToast } from '@/ui/toasts';
import { SHARE_CAPTION } from './share-caption';

/** Puts a picture among the phone's photos; false when that isn't possible or not allowed. */
export const saveToPhotos = (uri: string): Promise<boolean> => savePicture(uri, 'hovi-receipt.png');

/** Hands a picture on. Where the chosen way is closed, the phone's share sheet opens, if need be with the text alone. */
export async function sendTo(target: PictureTarget, uri: string): Promise<void> {
  if (target === 'save' && (await saveToPhotos(uri))) return showToast(`Saved to ${SAVED_TO}`);
  if ((target === 'whatsapp' || target === 'messages') && (await sendPicture(target, uri, SHARE_CAPTION)))
    return;
  if (!(await sharePicture(uri, SHARE_CAPTION))) await sendCaption();
}

/** Hands on the text alone. A browser may only be able to copy it. */
export async function sendCaption(): Promise<void> {
  const outcome = await shareText(SHARE_CAPTION).catch(() => null);
  if (outcome === 'copied') showToast('Copied');
}
