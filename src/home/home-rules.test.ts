import type { GroupMemberRecord } from '@/core/records';
import { balanceInput } from './balance/balance-input';
import { mustWait } from './balance/must-wait';
import { requestLines } from './cards/change-requests';
import type { ChangeRequest, HomeData } from './home-data';

jest.mock('@/core/backend/client', () => ({ supabase: {} }));

test.each([
  ['nothing has arrived', { hasData: false }, true],
  ['the remembered balance is still being read', { storedKey: undefined }, true],
  ['all has arrived', { sidePending: false }, false],
  ['friends are to come', {}, true],
  ['friends are to come, but the house is looked at', { storedKey: 'house' }, false],
  ['friends have been waited for long enough', { held: true }, false],
  ['friends are all there is', { held: true, hasHouse: false }, true],
])('the balance card when %s', (_, state, waits) => {
  const usual = { hasData: true, hasHouse: true, storedKey: 'overall', sidePending: true, held: false };
  expect(mustWait({ ...usual, ...state })).toBe(waits);
});

test('what is left of settle-ups counts, and the month is that of the first day', () => {
  const transfer = (id: string, from: string, to: string, amount: number) => ({
    id,
    settlement_id: id.slice(0, 1),
    from_user: from,
    to_user: to,
    amount,
    status: 'pending',
  });
  const data = {
    balances: new Map([['ada', { balance_cents: -250 }]]),
    total: 12.34,
    since: '2025-03-31',
    unpaid: [
      { house_id: 'h1', settlement_transfers: [transfer('a1', 'ben', 'ada', 10.1)] },
      {
        house_id: 'h1',
        settlement_transfers: [transfer('b1', 'cy', 'ada', 10.2), transfer('b2', 'ada', 'ben', 5)],
      },
      { house_id: 'trip', settlement_transfers: [transfer('c1', 'ben', 'ada', 70)] },
    ],
    activity: { friends: [] },
  } as unknown as HomeData;
  const loaded = {
    userId: 'ada',
    house: { id: 'h1', currency: 'NZD' },
    data,
    ledger: null,
    today: '2025-05-01',
  };
  expect(balanceInput({ ...loaded, trips: [] })).toEqual({
    house: {
      cents: -250,
      currency: 'NZD',
      spentCents: 1234,
      month: 'March',
      monthIsOver: true,
      settledOwedCents: 2030,
      settledOwingCents: 500,
      settledPeriods: 2,
    },
    friends: null,
    trips: [],
    friendCount: 0,
  });
});

test('change requests concern those who decide and those who asked', () => {
  const member = (user_id: string, role = 'member', left_at: string | null = null) => ({
    user_id,
    role,
    left_at,
    profile: {},
  });
  const members = [
    member('ada', 'admin'),
    member('ben'),
    member('cy'),
    member('left', 'member', '2025-04-01T00:00:00Z'),
  ] as unknown as GroupMemberRecord[];
  const request = (author: string, owner: string, deletes = false) =>
    ({
      id: 'r',
      expense_id: 'e',
      edited_by: author,
      deletes,
      expenses: { description: 'Rent', created_by: owner, paid_by: owner, house_id: 'h' },
    }) as unknown as ChangeRequest;
  const seenBy = (viewerId: string) =>
    requestLines([request('ben', 'ada'), request('ben', 'left', true), request('cy', 'ben')], {
      viewerId,
      members,
      firstNameOf: (id) => id.toUpperCase(),
    }).map(({ text }) => text);
  expect(seenBy('ada')).toEqual(['BEN wants to change “Rent”', 'BEN wants to delete “Rent”']);
  expect(seenBy('ben')).toEqual([
    'Your change to “Rent” — waiting on ADA',
    'Your request to delete “Rent” — waiting on ADA',
    'CY wants to change “Rent”',
  ]);
  expect(seenBy('cy')).toEqual(['Your change to “Rent” — waiting on BEN']);
});
