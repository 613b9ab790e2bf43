import { setStringAsync } from 'expo-clipboard';
import type * as phone from './share';

const left = (error: unknown) => (error as Error | null)?.name === 'AbortError';

export const shareText: typeof phone.shareText = async (message) => {
  if (navigator.share) {
    try {
      await navigator.share({ text: message });
      return 'shared';
    } catch (error) {
      if (left(error)) return 'shared';
      // Some browsers have a share sheet that never opens.
    }
  }
  await setStringAsync(message);
  return 'copied';
};

export const shareImage: typeof phone.shareImage = async (uri, message) => {
  try {
    const picture = await (await fetch(uri)).blob();
    const data = { text: message, files: [new File([picture], 'hovi.png', { type: 'image/png' })] };
    if (!navigator.canShare?.(data)) return false;
    await navigator.share(data);
    return true;
  } catch (error) {
    return left(error);
  }
};
