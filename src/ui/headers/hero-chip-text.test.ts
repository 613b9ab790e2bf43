/*
 * Checks the chip texts at the counts where wording changes or the chip disappears.
 */
import { activityChipText, ledgerChipText, ledgerCounts } from './hero-chip-text';

test('chip texts count in words that fit', () => {
  expect([0, 1, 2].map((count) => activityChipText('Today', count))).toEqual([
    undefined,
    'Today · 1 expense',
    'Today · 2 expenses',
  ]);
  expect(ledgerChipText(1, 0)).toBe('1 owes you');
  expect(ledgerChipText(2, 3)).toBe('2 owe you · 3 you owe');
  expect(ledgerChipText(0, 0)).toBeUndefined();
  // Zero counts on neither side, so only 500 and 1 are owed to the user.
  expect(ledgerCounts([500, -200, 0, 1])).toEqual({ oweYou: 2, youOwe: 1 });
});
