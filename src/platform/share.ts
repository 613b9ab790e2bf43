import { Share } from 'react-native';
import { loadShareKit } from './share-kit';

/** What became of a message that was handed on: browsers without a share sheet copy it instead. */
export type Shared = 'shared' | 'copied';

/** Opens the phone's share sheet; done when it has closed, whatever the user did there. A title is for targets such as mail. */
export async function shareText(message: string, title?: string): Promise<Shared> {
  await Share.share({ message, title });
  return 'shared';
}

/** Whether a picture can go out together with a text. */
export const sharesImages = (): boolean => true;

/** The same with a picture, given by its address, beside the message; false when it didn't work. */
export async function shareImage(uri: string, message: string): Promise<boolean> {
  try {
    const kit = await loadShareKit();
    if (!kit) return false;
    await kit.default.open({ url: uri, type: 'image/png', message, failOnCancel: false });
    return true;
  } catch {
    return false;
  }
}
