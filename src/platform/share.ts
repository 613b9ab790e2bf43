import { Share } from 'react-native';

/** What became of a message that was handed on: browsers without a share sheet copy it instead. */
export type Shared = 'shared' | 'copied';

/** Opens the phone's share sheet; done when it has closed, whatever the user did there. */
export async function shareText(message: string): Promise<Shared> {
  await Share.share({ message });
  return 'shared';
}

/** The same with a picture beside the message; false when the phone can't. */
export async function shareImage(_uri: string, _message: string): Promise<boolean> {
  return false;
}
