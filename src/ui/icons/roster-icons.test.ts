/*
 * Checks that whatever a roster has stored, be it a kind, an old emoji, an unknown word or
 * nothing, leads to an icon.
 */
import { rosterIcon } from './roster-icons';

// The same emoji stands here with and without U+FE0F, as both forms are stored. `toString` shows
// that names which objects inherit count as unknown and get the last icon of the list, as do the
// empty string and null.
test.each([
  ['laundry', 'shirt-outline'],
  ['🧺', 'shirt-outline'],
  ['🧹', 'ellipsis-horizontal-circle-outline'],
  ['\u{1F6CB}', 'tv-outline'],
  ['\u{1F6CB}\uFE0F', 'tv-outline'],
  ['toString', 'ellipsis-horizontal-circle-outline'],
  ['', 'ellipsis-horizontal-circle-outline'],
  [null, 'ellipsis-horizontal-circle-outline'],
])('a roster that stored %p shows %s', (stored, icon) => {
  expect(rosterIcon(stored)).toBe(icon);
});
