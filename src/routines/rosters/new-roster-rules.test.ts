/*
 * Tests the rules behind the new-roster form as plain functions on drafts: naming, the preview of
 * turns, reordering, and what is finally saved. Today is always passed in, so the results don't
 * depend on when the tests run.
 */
import {
  EMPTY_DRAFT,
  firstTurns,
  type RosterDraft,
  rosterInput,
  withDayToggled,
  withKind,
  withMoved,
} from './new-roster-rules';

const draft = (changes: Partial<RosterDraft>): RosterDraft => ({ ...EMPTY_DRAFT, ...changes });

test('a kind of chore brings its name, and takes only that away', () => {
  const bins = withKind(draft({ name: 'Water the plants' }), 'bins');
  expect(bins.name).toBe('Bins');
  // 'general' clears "Bins" because the kind had brought it, whereas a typed name survives.
  expect(withKind(bins, 'general').name).toBe('');
  expect(withKind(draft({ name: 'Water the plants' }), 'general').name).toBe('Water the plants');
});

test.each([
  ['weekly', ['a'], '2026-03-08', ['a This week', 'a Week of 9 Mar']],
  ['daily', ['a', 'b'], '2026-03-08', ['a Today', 'b Tomorrow', 'a 10 Mar']],
  ['monthly', ['a', 'b'], '2026-12-31', ['a December', 'b January', 'a February']],
  ['fortnightly', ['a'], '2026-03-04', ['a This fortnight', 'a From 16 Mar']],
  ['daily', [], '2026-03-08', []],
] as const)('the first %s turns of %j from %s on', (cadence, order, today, turns) => {
  // 8 March 2026 is a Sunday, so the next week starts on the 9th. From 31 December the months must
  // run on to January and February without skipping the shorter one.
  expect(firstTurns(draft({ cadence, order }), today).map(({ id, label }) => `${id} ${label}`)).toEqual(
    turns,
  );
});

test.each([
  [0, 1, 'bacd'],
  [0, 3, 'bcda'],
  [3, 0, 'dabc'],
  [2, 2, 'abcd'],
])('a turn dragged from place %i to %i', (from, to, order) => {
  // The place is counted after taking the item out: a leaves bcd, and place 3 then puts it last.
  expect(withMoved(['a', 'b', 'c', 'd'], from, to).join('')).toBe(order);
});

test('only what belongs to the chosen mode is saved', () => {
  const made = draft({ name: ' Bins ', cadence: 'monthly', order: ['a'], assignments: { b: [] } });
  // Day 4 is toggled before day 2, yet they are saved as [2, 4].
  const days = withDayToggled(withDayToggled(made, 'a', 4), 'a', 2);
  expect(rosterInput(days, 'house', '2026-03-08')).toMatchObject({
    name: 'Bins',
    cadence: 'monthly',
    rotation: ['a'],
    weekdayAssignments: {},
    anchorDate: '2026-03-01',
  });
  expect(rosterInput({ ...days, mode: 'weekdays' }, 'house', '2026-03-08')).toMatchObject({
    cadence: 'weekly',
    rotation: [],
    weekdayAssignments: { a: [2, 4], b: [] },
    anchorDate: '2026-03-08',
  });
});
