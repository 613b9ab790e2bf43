/*
 * Pins down the wording of the roster board as Ada, the viewer, reads it. `caption` lays a few
 * changes over the weekly bins roster and passes it on with a fixed day and three members, so each
 * table row needs to name only what matters to its words.
 */
import { boardSummary, rosterCaption } from './board-words';
import type { RosterRecord } from './roster-data';
import { weeklyBins } from './testing';

const NAMES: Record<string, string> = { a: 'Ada', b: 'Ben', c: 'Cleo' };

/** What Ada reads about the bins. */
function caption(changes: Partial<RosterRecord>, today: string, doneBy?: string): string {
  const roster = { ...weeklyBins, rotation: ['a', 'b'], ...changes };
  // `rosterCaption` reads only `completed_by` of a mark, so the period given here has no effect on
  // the words.
  const done = doneBy ? { id: 'done', roster_id: 'bins', period_index: 0, completed_by: doneBy } : undefined;
  const memberIds = ['a', 'b', 'c'];
  const firstNameOf = (id: string) => NAMES[id] ?? 'Housemate';
  return rosterCaption(roster, done, { today, memberIds, viewerId: 'a', firstNameOf });
}

// 2 March 2026 is a Monday, so a week's turn ends six days later and is named by its weekday. From
// 21 to 31 March is ten days, hence a date.
test.each([
  ['Your turn this week · due Sun', { cadence: 'weekly' }, '2026-03-02'],
  ['Your turn this week · due today', { cadence: 'weekly' }, '2026-03-08'],
  ['Ben · this week · due Sun', { cadence: 'weekly' }, '2026-03-10'],
  ['Your turn today', { cadence: 'daily' }, '2026-03-02'],
  ['Your turn today & tomorrow · due Tue', { cadence: 'every_other_day' }, '2026-03-02'],
  ['Your turn this month · due 31 Mar', { cadence: 'monthly' }, '2026-03-21'],
  ['No one assigned', { rotation: ['gone'] }, '2026-03-02'],
] as const)('taking turns: %s', (words, changes, today) => {
  // The spread makes a changeable copy, since `as const` has made the table's lists readonly.
  expect(
    caption({ ...changes, rotation: [...('rotation' in changes ? changes.rotation : ['a', 'b'])] }, today),
  ).toBe(words);
});

test.each([
  ['Your turn with Ben', { b: [0], a: [0] }],
  ['Ben & Cleo · today', { b: [0], c: [0] }],
  ['Next tomorrow · Ben', { b: [1] }],
  ['Next Thursday · Ada & Cleo', { a: [3], c: [3, 4] }],
  ['No one assigned', { b: [] }],
])('fixed days on a Monday: %s', (words, weekday_assignments) => {
  const days = weekday_assignments as unknown as Record<string, number[]>;
  expect(caption({ mode: 'weekdays', weekday_assignments: days }, '2026-03-02')).toBe(words);
});

test('what is done says by whom, and the head counts it', () => {
  expect(caption({}, '2026-03-02', 'c')).toBe('Done · Cleo');
  expect(boardSummary(1, 2, '2026-03-06')).toBe('1 of 2 done · Friday 6 March');
  expect(boardSummary(2, 2, '2026-03-06')).toBe('All done · Friday 6 March');
});
