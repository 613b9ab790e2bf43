/*
 * Pins the sample dinner's figures, from the split itself through to the ledger and the receipt,
 * so that a changed splitting rule shows up here.
 */
import {
  equalParts,
  itemParts,
  LINES,
  ledgerHero,
  lineFaces,
  lineWho,
  owedToYou,
  SPLIT_TOTAL_CENTS,
  splitReceipt,
} from './split-demo';

// Replaced by empty objects, so the real backend client and picture sharing aren't loaded with the
// demo's imports.
jest.mock('@/core/backend/client', () => ({ supabase: {} }));
jest.mock('@/platform/picture-sharing', () => ({}));

// The introduction's scenes and spoken texts are made around these figures.
test('the dinner comes to the figures that the introduction shows', () => {
  expect(LINES.reduce((sum, { cents }) => sum + cents, 0)).toBe(SPLIT_TOTAL_CENTS);
  expect(equalParts()).toEqual({ you: 2880, tavi: 2880, kelu: 2880 });
  // The shared 1440 adds 480 to each person's own dish: 2600 + 480 = 3080, 2200 + 480 = 2680 and
  // 2400 + 480 = 2880.
  expect(itemParts()).toEqual({ you: 3080, tavi: 2680, kelu: 2880 });
  expect(owedToYou()).toEqual([
    { who: 'tavi', cents: 2680 },
    { who: 'kelu', cents: 2880 },
  ]);
  expect(ledgerHero()).toEqual({ netCents: 5560, label: "You're owed", chip: '2 owe you' });
  expect(splitReceipt()).toMatchObject({
    heading: 'Split receipt',
    title: 'Dinner at Kiraku',
    subtitle: 'Paid by you',
    amount: 86.4,
    splitLabel: 'By item · 4 items',
    lines: [
      { name: 'You', amount: 30.8 },
      { name: 'Tavi', amount: 26.8 },
      { name: 'Kelu', amount: 28.8 },
    ],
  });
});

test('each line names its owner, and the shared one shows everybody', () => {
  expect(LINES.map(lineWho)).toEqual(['You', 'Tavi', 'Kelu', 'Shared']);
  expect(LINES.map(lineFaces)).toEqual([['you'], ['tavi'], ['kelu'], ['you', 'tavi', 'kelu']]);
});
