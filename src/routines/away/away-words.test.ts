/*
 * Pins the wording for days away: the caption in the history, the title of the log button and the
 * sentence after saving.
 */
import { awayCaption, awaySentence, logTitle } from './away-words';

/**
 * Fixed, so that the expected texts don't depend on the clock.
 */
const TODAY = '2026-03-04';

// Both the first day and today count: 30 December to 4 March is 2 + 31 + 28 + 4 = 65 days.
test.each([
  ['2026-03-03', null, 'From 3 Mar · 2 days so far'],
  ['2026-03-04', null, 'From 4 Mar · 1 day so far'],
  ['2026-03-05', null, 'From 5 Mar'],
  ['2025-12-30', null, 'From 30 Dec 2025 · 65 days so far'],
  ['2026-03-03', '2026-03-03', '3 Mar'],
  ['2026-03-03', '2026-03-15', '3 – 15 Mar'],
  ['2026-02-28', '2026-03-01', '28 Feb – 1 Mar'],
  ['2025-11-03', '2025-11-05', '3 – 5 Nov 2025'],
  ['2025-11-30', '2025-12-01', '30 Nov – 1 Dec 2025'],
  ['2025-12-30', '2026-01-01', '30 Dec 2025 – 1 Jan 2026'],
])('away from %s to %s reads "%s"', (away_start, away_end, caption) => {
  expect(awayCaption({ away_start, away_end }, TODAY)).toBe(caption);
});

test.each([
  [null, 'Log absence'],
  [TODAY, 'Log 1 day away'],
  ['2026-03-05', 'Log 2 days away'],
])('the button for days up to %s', (away_end, title) => {
  expect(logTitle({ away_start: TODAY, away_end })).toBe(title);
});

// The tense follows today: over by yesterday, still running today, or beginning tomorrow. A null
// name speaks to the viewer.
test.each([
  ['2026-03-01', '2026-03-03', 'you were away', 'Ben was away'],
  ['2026-03-01', TODAY, 'you’re away', 'Ben’s away'],
  [TODAY, null, 'you’re away', 'Ben’s away'],
  ['2026-03-05', null, 'you’ll be away', 'Ben will be away'],
])('what was saved for %s to %s', (away_start, away_end, mine, bens) => {
  const days = { away_start, away_end };
  expect([awaySentence(days, TODAY, null), awaySentence(days, TODAY, 'Ben')]).toEqual([mine, bens]);
});
