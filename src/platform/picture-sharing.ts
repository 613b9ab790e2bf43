import { Asset, requestPermissionsAsync } from 'expo-media-library';
import { shareImage } from './share';
import { loadShareKit } from './share-kit';

/** Ways out for a picture: straight into another app, into the phone's photos, or through its share sheet. */
export type PictureTarget = 'whatsapp' | 'messages' | 'save' | 'more';

/** What can be offered here. */
export async function pictureTargets(): Promise<PictureTarget[]> {
  const kit = await loadShareKit();
  const whatsapp = await kit?.default.isPackageInstalled('com.whatsapp').catch(() => null);
  return [...(whatsapp?.isInstalled ? (['whatsapp'] as const) : []), 'messages', 'save', 'more'];
}

/** Opens the phone's share sheet with a picture, given by its file's address; false when it didn't open. */
export const sharePicture: (uri: string, message: string) => Promise<boolean> = shareImage;

/** Hands the picture straight to one app; false when that isn't possible. */
export async function sendPicture(
  app: 'whatsapp' | 'messages',
  uri: string,
  message: string,
): Promise<boolean> {
  try {
    const kit = await loadShareKit();
    if (!kit) return false;
    await kit.default.shareSingle({
      social: app === 'whatsapp' ? kit.Social.Whatsapp : kit.Social.Sms,
      url: uri,
      type: 'image/png',
      filename: 'hovi-receipt.png',
      message,
      // The kit fails on a text message that leaves this open.
      recipient: '',
    });
    return true;
  } catch {
    return false;
  }
}

/** Where saved pictures are found. */
export const SAVED_TO: string = 'Photos';

/** Puts the picture among the phone's photos; false when that isn't possible or not allowed. */
export async function savePicture(uri: string, _name: string): Promise<boolean> {
  try {
    const { granted } = await requestPermissionsAsync(true, ['photo']);
    if (!granted) return false;
    await Asset.create(uri);
    return true;
  } catch {
    return false;
  }
}
