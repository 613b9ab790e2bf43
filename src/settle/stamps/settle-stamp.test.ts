import { type LockedState, paymentsLeft, periodStamp, stampLabel, tripStamp } from './settle-stamp';

const waiting = (left: number): LockedState => ({ status: 'open', left });
const closed: LockedState = { status: 'closed', left: 0 };

test.each<[LockedState | null, string | null, string, string | null]>([
  [null, '2025-03-01', '2025-03-31', null],
  [closed, '2025-03-01', '2025-03-31', 'Settled, March'],
  [closed, null, '2025-03-31', 'Settled, March'],
  [waiting(2), '2025-02-28', '2025-03-03', 'Waiting, 2 payments left'],
  [waiting(1), '2025-02-28', '2025-03-03', 'Waiting, 1 payment left'],
  [waiting(0), '2025-02-28', '2025-03-03', 'Waiting, 28 Feb – 3 Mar'],
  [closed, '2024-03-05', '2025-03-03', 'Settled, 5 Mar – 3 Mar'],
])('a period that stands at %j from %s to %s is stamped %s', (state, start, end, spoken) => {
  const stamp = periodStamp(state, start, end);
  expect(stamp && stampLabel(stamp)).toBe(spoken);
});

test.each<[string, string | null, LockedState | null, string | null]>([
  ['active', '2025-03-09', waiting(1), null],
  ['ended', null, null, 'Trip ended, 5 Mar 2025'],
  ['ended', '2025-03-09', waiting(1), 'Waiting, 1 payment left'],
  ['ended', '2025-03-09', waiting(0), 'Waiting, 9 Mar 2025'],
  ['ended', '2025-03-09', closed, 'Settled, 9 Mar 2025'],
])('a trip that is %s, locked on %s at %j is stamped %s', (status, lockedOn, locked, spoken) => {
  const stamp = tripStamp({ status, lockedOn, endedOn: '2025-03-05T10:00:00Z', locked });
  expect(stamp && stampLabel(stamp)).toBe(spoken);
});

test('only payments that nobody has marked are left', () => {
  const statuses = ['pending', 'paid', 'received', 'iou', 'pending'] as const;
  expect(paymentsLeft(statuses.map((status) => ({ status })))).toBe(2);
  expect(paymentsLeft(undefined)).toBe(0);
});
