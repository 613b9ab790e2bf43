/*
 * Checks what a burst of changes makes the trip's page load and announce, as seen by ada. Events
 * carry just the fields that the plan reads, and come from ben unless a case says otherwise.
 */
import type { GroupChangeEvent } from '@/core/live/use-group-realtime';
import { tripBurstPlan } from './burst-plan';

test('a burst loads what it touches, and tells of the last expense that somebody else added', () => {
  const event = (table: GroupChangeEvent['table'], type: GroupChangeEvent['type'], by = 'ben') =>
    ({ table, type, row: { created_by: by } }) as GroupChangeEvent;
  const planOf = (...events: GroupChangeEvent[]) => tripBurstPlan(events, 'ada');
  const nothing = { refetch: false, comms: false, group: false, added: null };

  expect(planOf(event('expense_comments', 'INSERT'))).toEqual({ ...nothing, comms: true });
  expect(planOf(event('expenses', 'DELETE'))).toEqual({ ...nothing, refetch: true, comms: true });
  expect(planOf(event('house_members', 'INSERT'))).toEqual({ ...nothing, refetch: true, group: true });
  expect(planOf(event('expenses', 'INSERT', 'ada')).added).toBeNull();
  // Ada's own expense is the latest but is passed over, so the search from the end stops at cai's
  // and never reaches ben's.
  expect(
    planOf(
      event('expenses', 'INSERT'),
      event('expenses', 'INSERT', 'cai'),
      event('expenses', 'INSERT', 'ada'),
    ).added,
  ).toEqual({ created_by: 'cai' });
});
