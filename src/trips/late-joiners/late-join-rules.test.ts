import type { ExpenseRecord, GroupMemberRecord } from '@/core/records';
import { lateJoinSummary } from './add-late-joiner';
import { lateJoinChanges, lateJoiners } from './late-join-rules';

jest.mock('@/core/backend/client', () => ({}));
jest.mock('@/core/photos/seat-photos', () => ({}));

const member = (user_id: string, joined_at: string, more: object = {}) =>
  ({ user_id, joined_at, left_at: null, profile: { name: user_id }, ...more }) as GroupMemberRecord;

const expense = (more: Partial<ExpenseRecord> = {}) =>
  ({
    id: 'petrol',
    amount: 10,
    split_mode: 'equal',
    settlement_id: null,
    created_at: '2025-03-07T10:00:00Z',
    expense_splits: [{ user_id: 'ada' }, { user_id: 'ben' }],
    ...more,
  }) as ExpenseRecord;

const zoe = member('zoe', '2025-03-07T12:00:00Z');

test('somebody who comes later would share in what everybody shared before', () => {
  const [change] = lateJoinChanges([expense()], zoe);
  expect(change?.participants).toEqual(['ada', 'ben', 'zoe']);
  expect([...(change?.splits.values() ?? [])].sort()).toEqual([333, 333, 334]);

  const withGone = expense({
    expense_splits: [
      { user_id: 'ada', amount: 4 },
      { user_id: 'gone', amount: 6 },
    ] as ExpenseRecord['expense_splits'],
  });
  const [kept] = lateJoinChanges([withGone], zoe, ['ada', 'zoe']);
  expect(Object.fromEntries(kept!.splits)).toEqual({ gone: 600, ada: 200, zoe: 200 });
  expect(lateJoinChanges([withGone], zoe, ['zoe'])).toEqual([]);

  const others = [
    expense({ amount: 0.02 }),
    expense({ split_mode: 'shares' }),
    expense({ settlement_id: 's' }),
    expense({ expense_items: [{ name: 'Milk' }] }),
    expense({ expense_splits: [] }),
    expense({ expense_splits: [{ user_id: 'zoe' }] as ExpenseRecord['expense_splits'] }),
  ];
  expect(lateJoinChanges(others, zoe)).toEqual([]);
  for (const more of [{ left_at: 'x' }, { profile: { is_placeholder: true } }]) {
    expect(lateJoinChanges([expense()], member('zoe', zoe.joined_at, more))).toEqual([]);
  }
  const early = member('cai', '2025-03-07T11:00:00Z');
  expect(lateJoiners([zoe, member('ada', '2025-03-01T00:00:00Z'), early], [expense()])).toMatchObject([
    { member: early },
    { member: zoe },
  ]);
});

test('the organiser hears of what the expenses do not show', () => {
  const summary = (outcome: object) =>
    lateJoinSummary({ added: 2, asked: [], notAllowed: 0, failures: [], ...outcome }, 'Zoe', (id) => id);
  expect(summary({})).toBeNull();
  expect(summary({ asked: ['Ben', 'Cai'], notAllowed: 1, failures: ['x'] })).toBe(
    [
      'Zoe is in 2 of them now.',
      'Asked Ben and Cai about the rest — theirs to approve.',
      '1 can only be changed by whoever added or paid for it.',
      '1 couldn’t be changed.',
    ].join('\n'),
  );
});
