import { JOIN_ORIGIN } from '@/core/invitations/join-codes';
import { codeFromScan } from './code-from-scan';

test.each([
  [' 7f3a9c ', '7F3A9C'],
  ['a1b2c3d4', 'A1B2C3D4'],
  ['a1b2c3d', null],
  [`${JOIN_ORIGIN}/join/7f3a9c`, '7F3A9C'],
  [`see ${JOIN_ORIGIN.toUpperCase()}/JOIN/7F3A9C?via=qr`, '7F3A9C'],
  [`${JOIN_ORIGIN}/join/7f3a9c1d`, null],
  [`${JOIN_ORIGIN}/join/7f3a9z`, null],
  ['hovi://join/7f3a9c', null],
  ['https://example.com/join/7f3a9c', null],
])('a QR code with %j holds the house code %s', (text, code) => {
  expect(codeFromScan(text)).toBe(code);
});
