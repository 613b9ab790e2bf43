import { Share } from 'react-native';

/** What became of a message that was handed on: browsers without a share sheet copy it instead. */
export type Shared = 'shared' | 'copied';

/** Opens the phone's share sheet; done when it has closed, whatever the user did there. */
export async function shareText(message: string): Promise<Shared> {
  await Share.share({ message });
  return 'shared';
}

/** Whether a picture can go out together with a text. React Native's own share sheet takes only the text. */
export const sharesImages = (): boolean => false;

/** The same with a picture, given by its address, beside the message; false when it didn't work. */
export async function shareImage(_uri: string, _message: string): Promise<boolean> {
  return false;
}
