/*
 * Checks how a trip page gathers a run of live changes into batches, and what it reloads for a
 * batch. The first test drives the window by a fake clock; the second hands events straight to the
 * plan, with Ada as the user.
 */
import { tripBurstPlan } from '../page/burst-plan';
import { createBurstWindow } from './burst-window';
import type { GroupChangeEvent } from './use-group-realtime';

test('events go out once it is quiet, and after a second in any case', () => {
  jest.useFakeTimers();
  const start = Date.now();
  const batches: { at: number; events: number[] }[] = [];
  const burst = createBurstWindow<number>((events) => batches.push({ at: Date.now() - start, events }));
  // Gaps of 200 ms keep the first batch open until its full second is up at 1000. The second goes
  // out 300 ms after its last event, at 1600.
  for (const at of [0, 200, 400, 600, 800, 1100, 1300]) {
    jest.advanceTimersByTime(at - (Date.now() - start));
    burst.push(at);
  }
  jest.advanceTimersByTime(1000);
  // Cancelled while it waits, so it must not turn up in any batch.
  burst.push(9999);
  burst.cancel();
  jest.runAllTimers();
  expect(batches).toEqual([
    { at: 1000, events: [0, 200, 400, 600, 800] },
    { at: 1600, events: [1100, 1300] },
  ]);
  jest.useRealTimers();
});

test('a burst loads what it touches, and tells of the last expense that somebody else added', () => {
  const event = (table: GroupChangeEvent['table'], type: GroupChangeEvent['type'], by = 'ben') =>
    ({ table, type, row: { created_by: by } }) as GroupChangeEvent;
  const planOf = (...events: GroupChangeEvent[]) => tripBurstPlan(events, 'ada');
  const nothing = { refetch: false, comms: false, group: false, added: null };

  expect(planOf(event('expense_comments', 'INSERT'))).toEqual({ ...nothing, comms: true });
  expect(planOf(event('expenses', 'DELETE'))).toEqual({ ...nothing, refetch: true, comms: true });
  expect(planOf(event('house_members', 'INSERT'))).toEqual({ ...nothing, refetch: true, group: true });
  // The user's own expense is no news to them.
  expect(planOf(event('expenses', 'INSERT', 'ada')).added).toBeNull();
  expect(
    planOf(
      event('expenses', 'INSERT'),
      event('expenses', 'INSERT', 'cai'),
      event('expenses', 'INSERT', 'ada'),
    ).added,
  ).toEqual({ created_by: 'cai' });
});
