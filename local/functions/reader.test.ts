/*
 * Checks how the two readings of one photo are merged into a single list of rows, from top to
 * bottom.
 */
import { together } from './reader';
import type { SeenLine } from './recogniser';

const seen = (text: string, top: number, confidence: number, height = 0.02): SeenLine => ({
  text,
  confidence,
  frame: { left: 0.1, top, width: 0.5, height },
});

test('of both readings the surer text of a row counts, and the pattern of the table is none', () => {
  const block = [
    seen('BUTCHER', 0.2, 95),
    seen('mw ke kes', 0.3, 48),
    seen('LAMB 37.88', 0.4, 85),
    seen('PORK 29.39', 0.45, 45),
  ];
  const hereAndThere = [
    seen('hi | p—', 0.02, 51, 0.1),
    seen('BUTCHER', 0.2, 96),
    seen('ITEM', 0.3, 96),
    seen('GST FREE', 0.6, 90),
    seen('Tes.', 0.9, 50),
  ];
  // "PORK 29.39" stays in spite of its 45 because it holds an amount; "mw ke kes" has none and
  // gives way to "ITEM".
  const rows = together(block, hereAndThere).map(({ text }) => text);
  expect(rows).toEqual(['BUTCHER', 'ITEM', 'LAMB 37.88', 'PORK 29.39', 'GST FREE']);
});
