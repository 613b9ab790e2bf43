/** Screenshots of payments, which are named and dated differently from photos of receipts. */

import { DAY_MS, dateStr } from '@/money/dates';
import { twoDigits } from '@/money/text';

export type Screenshot = {
  uri: string;
  /** Milliseconds since 1970. */
  takenAt: number;
  width: number;
  height: number;
};

/** How long a screenshot counts as one that the user may have just taken for this. */
const SCREENSHOT_WINDOW_MS = DAY_MS;
const CLOCK_LEEWAY_MS = 300_000;

export const isRecentScreenshot = (takenAt: number, now: number): boolean =>
  Number.isFinite(takenAt) &&
  takenAt > 0 &&
  now - takenAt < SCREENSHOT_WINDOW_MS &&
  now - takenAt > -CLOCK_LEEWAY_MS;

/** "just now", "5 min ago", "2 hr ago" */
export function screenshotAgo(takenAt: number, now: number): string {
  const minutes = Math.floor(Math.max(0, now - takenAt) / 60_000);
  if (minutes < 1) return 'just now';
  return minutes < 60 ? `${minutes} min ago` : `${Math.floor(minutes / 60)} hr ago`;
}

/** "2024:03:07 09:05:03", as photos carry their time. */
export function exifStamp(ms: number): string {
  const at = new Date(ms);
  const time = [at.getHours(), at.getMinutes(), at.getSeconds()].map(twoDigits);
  return `${dateStr(at).replace(/-/g, ':')} ${time.join(':')}`;
}

/** Cameras make JPEGs. A browser gives the type instead of a file's name. */
export const looksLikeScreenshot = (uri: string, mimeType?: string): boolean =>
  mimeType === 'image/png' || /\.png(?:[?#]|$)/i.test(uri);

/** The newest screenshot of the photo library. None: that would take a look at all of the user's photos. */
export const findLatestScreenshot = async (): Promise<Screenshot | null> => null;
