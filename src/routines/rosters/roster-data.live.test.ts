/*
 * Follows two rosters through the data functions, from creation over ticking and unticking to
 * removal. The steps build on one another and share the same house, so their order matters.
 */
import { atHome } from '@/core/testing';
import { newHouse } from '../../../local/household';
import {
  createRoster,
  deactivateRoster,
  fetchRoster,
  fetchRosterCompletions,
  fetchRosters,
  type NewRosterInput,
  tickRoster,
  untickRoster,
} from './roster-data';

test('a roster from its first day to its removal', async () => {
  const { id: houseId, ada, ben } = await atHome();
  const input: NewRosterInput = {
    houseId,
    name: 'Bins',
    icon: 'bins',
    mode: 'weekdays',
    cadence: 'weekly',
    // Whose days come first is named first, whatever the ids.
    weekdayAssignments: { [ben.id]: [0, 2], [ada.id]: [] },
    rotation: [],
    anchorDate: '2026-03-02',
  };
  await createRoster(input);
  // Awaited after the first, so that it is the younger one and the list, oldest first, ends with
  // it.
  await createRoster({ ...input, name: 'Cooking', mode: 'rotation', rotation: [ben.id, ada.id] });
  const rosters = await fetchRosters(houseId);
  expect(rosters.map(({ name }) => name)).toEqual(['Bins', 'Cooking']);
  const bins = rosters[0]!;
  // `toEqual` ignores the order of an object's keys, so the entries are compared as arrays, where
  // order counts.
  expect(Object.entries(bins.weekday_assignments)).toEqual(Object.entries(input.weekdayAssignments));
  expect(rosters[1]?.rotation).toEqual([ben.id, ada.id]);

  // Turns before the anchor have negative numbers, and these must be stored too.
  await tickRoster(bins.id, -1, ben.id);
  // A housemate was quicker: done is done, and the first to say so stays credited.
  await tickRoster(bins.id, -1, ada.id);
  const marks = await fetchRosterCompletions([bins.id]);
  expect(marks).toMatchObject([{ period_index: -1, completed_by: ben.id }]);
  await untickRoster(marks[0]!.id);
  expect(await fetchRosterCompletions([bins.id])).toEqual([]);

  await deactivateRoster(bins.id);
  expect((await fetchRosters(houseId)).map(({ name }) => name)).toEqual(['Cooking']);
  expect(await fetchRoster(houseId, bins.id)).toMatchObject({ active: false });
  // The id alone is not enough: asked for through another house, the roster is not found.
  expect(await fetchRoster((await newHouse('Cleo')).id, bins.id)).toBeNull();
});
