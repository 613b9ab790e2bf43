/*
 * Checks which earlier expenses somebody who joined late would share in, and what the organiser is
 * told after adding them. One equally split expense of 10 is the starting point, and the cases
 * vary its fields, the joiner or the list of who is active. The functions get plain records and
 * return plain values, so nothing is loaded or saved here.
 */
import type { ExpenseRecord, GroupMemberRecord } from '@/core/records';
import { lateJoinChanges, lateJoiners, lateJoinSummary } from './late-join-rules';

jest.mock('@/core/backend/client', () => ({}));
jest.mock('@/core/photos/seat-photos', () => ({}));

const member = (user_id: string, joined_at: string, more: object = {}) =>
  ({ user_id, joined_at, left_at: null, profile: { name: user_id }, ...more }) as GroupMemberRecord;

const sharedBy = (shares: Record<string, number>) =>
  Object.entries(shares).map(([user_id, amount]) => ({ user_id, amount })) as ExpenseRecord['expense_splits'];

const expense = (more: Partial<ExpenseRecord> = {}) =>
  ({
    id: 'petrol',
    amount: 10,
    split_mode: 'equal',
    settlement_id: null,
    created_at: '2025-03-07T10:00:00Z',
    expense_splits: sharedBy({ ada: 5, ben: 5 }),
    ...more,
  }) as ExpenseRecord;

const zoe = member('zoe', '2025-03-07T12:00:00Z');

test('somebody who comes later would share in what everybody shared before', () => {
  const present = ['ada', 'ben', 'zoe'];
  // Both holders are active, so 1000 cents stand against 2 people: enough for a cent each once a
  // third comes in.
  expect(lateJoinChanges([expense()], zoe, present)).toEqual([expense()]);
  // Who has left keeps their share: with nobody else on it, there is nothing to divide anew.
  expect(lateJoinChanges([expense()], zoe, ['ada', 'zoe'])).toEqual([expense()]);
  // Nobody active holds a share, so the comparison is 0 > 0 and the expense drops out.
  expect(lateJoinChanges([expense()], zoe, ['zoe'])).toEqual([]);

  // Each of these fails a single condition. The first has 2 cents between two people, and 2 > 2 is
  // false: a third person would get no cent.
  const others = [
    expense({ expense_splits: sharedBy({ ada: 0.01, ben: 0.01 }) }),
    expense({ split_mode: 'shares' }),
    expense({ settlement_id: 's' }),
    expense({ expense_items: [{ name: 'Milk' }] }),
    expense({ expense_splits: [] }),
    expense({ expense_splits: sharedBy({ zoe: 10 }) }),
  ];
  expect(lateJoinChanges(others, zoe, present)).toEqual([]);
  for (const more of [{ left_at: 'x' }, { profile: { is_placeholder: true } }]) {
    expect(lateJoinChanges([expense()], member('zoe', zoe.joined_at, more), present)).toEqual([]);
  }
  // Ada has a share already and is left out. Cai joined an hour before Zoe and comes first, though
  // passed last.
  const early = member('cai', '2025-03-07T11:00:00Z');
  expect(lateJoiners([zoe, member('ada', '2025-03-01T00:00:00Z'), early], [expense()])).toMatchObject([
    { member: early },
    { member: zoe },
  ]);
});

test('the organiser hears of what the expenses do not show', () => {
  const summary = (outcome: object) =>
    lateJoinSummary({ added: 2, asked: [], not_allowed: 0, ...outcome }, 'Zoe', (id) => id);
  expect(summary({})).toBeNull();
  expect(summary({ asked: ['Ben', 'Cai'], not_allowed: 1 })).toBe(
    [
      'Zoe is in 2 of them now.',
      'Asked Ben and Cai about the rest — theirs to approve.',
      '1 can only be changed by whoever added or paid for it.',
    ].join('\n'),
  );
});
