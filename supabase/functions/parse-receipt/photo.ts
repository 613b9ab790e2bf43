/*
 * Turns the base64 text of a request into bytes and finds the format from how they begin, whatever
 * the sender calls it. Size is checked before decoding, so that a huge text is refused without the
 * work.
 */
import { Refusal } from '../_shared/refusal.ts';

export type Photo = { base64: string; bytes: Uint8Array<ArrayBuffer>; type: string };

const LARGEST = 8 * 1024 * 1024;

/** First bytes by format; phones name every photo a JPEG. */
const FORMATS: [string, RegExp][] = [
  ['image/jpeg', /^\xff\xd8\xff/],
  ['image/png', /^\x89PNG/],
  ['image/webp', /^RIFF.{4}WEBP/s],
  ['image/gif', /^GIF8/],
  ['image/heic', /^.{4}ftyp(heic|heix|mif1|msf1)/s],
];

export function photoOf(base64: unknown): Photo {
  if (typeof base64 !== 'string') throw new Refusal(400, 'There is no photo to read.');
  // Four base64 characters hold three bytes, so 8 MiB allows 11,184,810 characters.
  if (base64.length * 0.75 > LARGEST) throw new Refusal(413, 'That photo is too large to read.');
  let content = '';
  try {
    content = atob(base64);
  } catch {
    // Not base64: no format fits it.
  }
  // atob gives one character per byte, which lets the patterns test raw bytes. Text that failed to
  // decode is empty here and matches none.
  const type = FORMATS.find(([, start]) => start.test(content))?.[0];
  if (!type) throw new Refusal(400, 'That file is not a photo.');
  return { base64, type, bytes: Uint8Array.from(content, (character) => character.charCodeAt(0)) };
}
