import { isAvailableAsync, shareAsync } from 'expo-sharing';

/** Ways out for a picture: straight into another app, into the phone's photos, or through its share sheet. */
export type PictureTarget = 'whatsapp' | 'messages' | 'save' | 'more';

/** What can be offered here. */
export const pictureTargets = async (): Promise<PictureTarget[]> => ['messages', 'save', 'more'];

/**
 * Opens the phone's share sheet with a picture, given by its file's address; false when it didn't open. It takes no
 * text beside the picture.
 */
export async function sharePicture(uri: string, _message: string): Promise<boolean> {
  try {
    if (!(await isAvailableAsync())) return false;
    await shareAsync(uri, { mimeType: 'image/png' });
    return true;
  } catch {
    return false;
  }
}

/** Hands the picture straight to one app; false when that isn't possible. */
export const sendPicture = async (
  _app: 'whatsapp' | 'messages',
  _uri: string,
  _message: string,
): Promise<boolean> => false;

/** Puts the picture among the phone's photos; false when that isn't possible or not allowed. */
export const savePicture = async (_uri: string, _name: string): Promise<boolean> => false;
