/*
 * Checks the day labels, the quick-choice chips and the end of a stretch of days. The label and
 * chip cases share one fixed today, so their results do not hang on the day of the run.
 */
import { offeredChips, pickerDateLabel, presetChips, untilAfter } from './day-chips';

const TODAY = '2026-03-04';

test.each([
  ['2026-03-04', 'Wed 4 Mar'],
  ['2025-03-04', 'Tue 4 Mar 2025'],
  ['2028-02-29', 'Tue 29 Feb 2028'],
])('%s is labelled %s', (day, label) => {
  expect(pickerDateLabel(day, TODAY)).toBe(label);
});

// The bounds filter whole chips: in the last row a minimum of the 7th drops Tomorrow, the 5th, and
// leaves the 11th. In the second row today equals the maximum and stays, since bounds are
// inclusive.
test.each([
  ['past', undefined, TODAY, ['Today 2026-03-04', 'Yesterday 2026-03-03']],
  ['soon', undefined, TODAY, ['Today 2026-03-04']],
  ['soon', TODAY, undefined, ['Today 2026-03-04', 'Tomorrow 2026-03-05']],
  ['future', '2026-03-07', undefined, ['In a week 2026-03-11']],
] as const)('%s chips between %s and %s', (preset, min, max, offered) => {
  const chips = offeredChips(presetChips(preset, TODAY), min, max);
  expect(chips.map(({ label, date }) => `${label} ${date}`)).toEqual(offered);
});

test.each([
  ['2026-03-08', '2026-03-10'],
  ['2026-03-10', '2026-03-10'],
  ['2026-03-12', '2026-03-12'],
  [null, null],
])('an end on %s after a start on the 10th becomes %s', (until, kept) => {
  expect(untilAfter('2026-03-10', until)).toBe(kept);
});
