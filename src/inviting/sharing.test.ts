/*
 * Checks the message of each kind of invitation, the choice of emoji, and that a drawn QR code can
 * be read. For the last, `photograph` turns the path of `drawSymbol` into pixels for a ZXing
 * reader, so encoding and drawing are tested together.
 */
import { readFileSync } from 'node:fs';
import { prepareZXingModule, readBarcodes } from 'zxing-wasm/reader';
import { inviteEmoji, inviteMessage, type ShareableInvite } from './invite';
import { drawSymbol } from './qr-symbol';

const link = 'https://hovi.example/join/7F3A9C';

// The friend row has a code but expects no line for it, since only invitations to a group carry
// one.
test.each<[Omit<ShareableInvite, 'link'>, string[]]>([
  [{ kind: 'house', name: 'Maple', code: '7F3A9C' }, ['Join Maple on Hovi 🏠', link, 'Code 7F3A9C']],
  [{ kind: 'house', name: 'Maple' }, ['Join Maple on Hovi 🏠', link]],
  [{ kind: 'trip', name: 'Snow', code: 'A1' }, ['Join Snow on Hovi ✈️', link, 'Code A1']],
  [{ kind: 'trip-spot', name: 'Snow', code: 'A1' }, ['Your spot in Snow on Hovi', link, 'Code A1']],
  [
    { kind: 'house-spot', name: 'Maple', forName: 'Jack T.', code: 'A1' },
    ['Your spot in Maple on Hovi', link, 'Code A1'],
  ],
  [{ kind: 'friend', from: 'Ana', code: 'A1' }, ['Split with Ana on Hovi', link]],
  [{ kind: 'friend' }, ['Split with me on Hovi', link]],
  [{ kind: 'app', handle: 'ana' }, ["I'm on Hovi as @ana", link]],
  [{ kind: 'app' }, ['Hovi', link]],
])('the message of %j', (invite, lines) => {
  expect(inviteMessage({ ...invite, link })).toBe(lines.join('\n'));
});

test('an emoji may stand for a house, an address of a picture may not', () => {
  // In turn: trimmed and kept, refused for its slash, refused for nine characters where eight are
  // the most, and empty.
  const emojis = [' 🏡 ', 'a/b.jpg', '123456789', ''].map((cover) => inviteEmoji({ kind: 'house', cover }));
  expect(emojis).toEqual(['🏡', '🏠', '🏠', '🏠']);
});

// The second text adds over a hundred characters, which takes a larger symbol.
test.each([link, `${link}?name=${'Maple Street '.repeat(9)}`])('a scanner reads %s', async (text) => {
  const wasmBinary = new Uint8Array(readFileSync('public/zxing_reader.wasm')).buffer;
  prepareZXingModule({ overrides: { wasmBinary } });
  const [code] = await readBarcodes(photograph(drawSymbol(text)), { formats: ['QRCode'] });
  // The level is compared too, because `LEVEL_M` is merely the encoder's own number for it.
  expect([code?.text, code?.ecLevel]).toEqual([text, 'M']);
});

/** The drawn boxes as a picture, with a margin. */
function photograph({ side, path }: ReturnType<typeof drawSymbol>): ImageData {
  const scale = 4;
  // Four modules of margin on both sides: a side of 25 makes (25 + 8) * 4 = 132 pixels.
  const width = (side + 8) * scale;
  const data = new Uint8ClampedArray(width * width * 4).fill(255);
  // Has to match the way `drawSymbol` writes its boxes; another notation would find nothing and
  // leave the picture white.
  for (const [, column, row, length] of path.matchAll(/M(\d+) (\d+)h(\d+)v1H\d+z/g)) {
    const left = (Number(column) + 4) * scale;
    const top = (Number(row) + 4) * scale;
    for (let y = top; y < top + scale; y++) {
      // Sets red, green and blue to 0 and leaves the fourth byte, alpha, at 255.
      for (let x = left; x < left + Number(length) * scale; x++)
        data.fill(0, (y * width + x) * 4, (y * width + x) * 4 + 3);
    }
  }
  return { data, width, height: width, colorSpace: 'srgb' } as ImageData;
}
