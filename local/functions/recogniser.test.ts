/*
 * Checks how a word is corrected by the other choices the recogniser had for its letters. The
 * markup built here has just what `withLikelier` looks for: one group per letter, with the first
 * choice in front.
 */
import { withLikelier } from './recogniser';

/** As the recogniser tells what each letter may be, and how likely that is. */
const hocrOf = (letters: [string, number][][]): string =>
  letters
    .map((choices) => {
      const spans = choices.map(
        ([text, likely]) => `<span class='ocrx_cinfo' title='x_confs ${likely}'>${text}</span>`,
      );
      return `<span class='ocrx_cinfo' id='lstm_choices_1_1_1'>\n ${spans.join('\n ')}</span>`;
    })
    .join('');

test('a zero with a stroke inside is no 8, and an 8 stays one', () => {
  const eight: [string, number][] = [
    ['8', 94.1],
    ['B', 0],
    ['0', 0],
  ];
  const zero: [string, number][] = [
    ['8', 91.4],
    ['0', 67.5],
    ['9', 45.4],
  ];
  const hocr = hocrOf([
    [[' ', 71]],
    eight,
    [['.', 94]],
    [
      ['4', 93.3],
      ['.', 47.7],
    ],
    zero,
  ]);
  // Only groups that begin with a digit are counted, so the blank and the point don't shift the
  // others. The last 8 has 91.4 and its zero 67.5, both above 50, so it becomes 0.
  expect(withLikelier('$8.48', hocr)).toBe('$8.40');
  expect(withLikelier('8.00', hocrOf([[['0', 92]], [['0', 95]]]))).toBe('8.00');
  // The recogniser's text isn't always made of the first choices.
  expect(withLikelier('0/06', hocrOf([zero, zero, eight]))).toBe('0/06');
});

test('a 6 behind digits is the G of a size where that is as likely', () => {
  const five: [string, number][] = [['5', 95]];
  const likelyG: [string, number][] = [
    ['6', 63],
    ['G', 91],
  ];
  expect(withLikelier('556', hocrOf([five, five, likelyG]))).toBe('55G');
  // Only digits may stand before the 6, so the point keeps this amount as it is, though G has 91
  // here too.
  expect(withLikelier('5.56', hocrOf([five, [['.', 95]], five, likelyG]))).toBe('5.56');
  expect(withLikelier('556', hocrOf([five, five, [['6', 95]]]))).toBe('556');
});
