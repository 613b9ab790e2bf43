/*
 * Shares text and pictures through the browser's share sheet. Text falls back to the clipboard; a
 * picture has no fallback and answers false.
 */
import { copyText } from './clipboard';
import type * as phone from './share';

const left = (error: unknown) => (error as Error | null)?.name === 'AbortError';

export const shareText: typeof phone.shareText = async (message, title) => {
  if (navigator.share) {
    try {
      await navigator.share({ text: message, title });
      return 'shared';
    } catch (error) {
      // Closing the sheet rejects with an AbortError. That counts as shared, so the clipboard
      // stays untouched.
      if (left(error)) return 'shared';
      // Some browsers have a share sheet that never opens.
    }
  }
  await copyText(message);
  return 'copied';
};

const file = (content: BlobPart) => new File([content], 'hovi.png', { type: 'image/png' });

export const sharesImages: typeof phone.sharesImages = () =>
  navigator.canShare?.({ text: 'Hovi', files: [file('')] }) ?? false;

export const shareImage: typeof phone.shareImage = async (uri, message) => {
  try {
    const picture = await (await fetch(uri)).blob();
    await navigator.share({ text: message, files: [file(picture)] });
    return true;
  } catch (error) {
    // A closed sheet gives true; a failed fetch or a missing share function gives false.
    return left(error);
  }
};
