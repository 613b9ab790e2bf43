import type { ExpenseChangeMode } from '@/core/records';
import { settleWithin } from '@/core/settle-within';
import cases from '@/money/shared-cases.json';
import { canBeSentLater } from './can-be-sent-later';
import {
  andList,
  canChangeCategory,
  expenseAccess,
  expenseApprovers,
  expenseChangeMode,
  orList,
} from './change-rules';
import { flushOrder, parseQueue, type QueueItem } from './queue-items';
import { sharedLookup } from './shared-lookup';

const members = cases.members.map(({ id, role, left, spot }) => ({
  user_id: id,
  role: role as 'admin' | 'member',
  left_at: left ? '2025-01-01' : null,
  profile: { is_placeholder: spot, merged_into: null as string | null },
}));
const expense = (created_by: string, paid_by: string, settlement_id: string | null = null) => ({
  created_by,
  paid_by,
  settlement_id,
});

test.each(cases.expenseApprovers)('as in the database, %j', ({ added, paid, approvers }) => {
  expect(expenseApprovers(expense(added, paid), members)).toEqual(approvers);
});

test('a spot that was taken over counts as a member', () => {
  const claimed = members.map((member) => ({
    ...member,
    profile: { ...member.profile, merged_into: 'x' },
  }));
  expect(expenseApprovers(expense('b', 'd'), claimed)).toEqual(['b', 'd']);
});

test('somebody whom nobody here knows yet has joined, not left: no admin decides in their place', () => {
  expect(expenseApprovers(expense('new', 'new'), members)).toEqual([]);
  expect(expenseAccess(expense('new', 'c'), 'a', members, 'ask')).toBe('request');
});

test.each(cases.expenseAccess)('as in the database, of an expense of b %j', ({ who, mode, access }) => {
  const chosen = expenseChangeMode({ expense_changes: mode as ExpenseChangeMode });
  expect(expenseAccess(expense('b', 'c'), who, members, chosen)).toBe(access);
  expect(expenseAccess(expense('b', 'c', 'settled'), who, members, chosen)).toBe('none');
  expect(expenseAccess(expense('b', 'c'), null, members, chosen)).toBe('none');
});

test('any active member changes the category until the expense is settled', () => {
  const may = (userId: string | null, settlement: string | null = null) =>
    canChangeCategory(expense('b', 'b', settlement), userId, members);
  expect([may('a'), may('c'), may(null), may('b', 'settled')]).toEqual([true, false, false, false]);
});

test('a group without a choice asks first', () => {
  const modes = [{ expense_changes: 'owners' }, { expense_changes: 'nobody' }, {}, null] as never[];
  expect(modes.map(expenseChangeMode)).toEqual(['owners', 'ask', 'ask', 'ask']);
});

test('names are listed as people say them', () => {
  expect([[], ['Ada'], ['Ada', 'Ben'], ['Ada', 'Ben', 'Cleo']].map(orList)).toEqual([
    'nobody',
    'Ada',
    'Ada or Ben',
    'Ada, Ben or Cleo',
  ]);
  expect(andList(['Ada', 'Ben'])).toBe('Ada and Ben');
});

test.each([
  [{ code: '08006' }, true],
  [{ code: '080060' }, false],
  [{ code: '57P03' }, true],
  [{ code: 'PGRST003' }, true],
  [{ code: 'PGRST116' }, false],
  [{ code: '42501', message: 'fetch failed' }, false],
  [{ code: 'PGRST303', message: 'JWT expired' }, true],
  [{ message: 'The object exceeded the maximum allowed size', status: 413 }, false],
  [{ code: '', message: 'TypeError: Network request failed' }, true],
  [new TypeError('x is undefined'), true],
  [{ message: 'Request Timeout' }, true],
  [{ message: '<html><title>502 Bad Gateway</title></html>' }, true],
  ['network', false],
  [undefined, false],
])('%j may be sent again later: %s', (error, later) => {
  expect(canBeSentLater(error)).toBe(later);
});

test('the stored queue is read as far as it can be', () => {
  const good = { id: 'a', groupId: 'h', payload: {} };
  expect(
    parseQueue(JSON.stringify([good, { ...good, groupId: 1 }, { id: 'b', groupId: 'h' }, null])),
  ).toEqual([good]);
  for (const text of [null, '', '[{', '{"id":"a"}']) expect(parseQueue(text)).toEqual([]);
});

test('the oldest expense goes first, and equal ones as they were added', () => {
  const items = ['b2', 'a1', 'c2'].map((id) => ({ id, createdAt: id.slice(1) }) as QueueItem);
  expect(flushOrder(items).map(({ id }) => id)).toEqual(['a1', 'b2', 'c2']);
});

test('a lookup is shared while its key stays the same, and never fails', async () => {
  const lookup = jest.fn(async (key: { id: number }) => {
    if (key.id === 2) throw new Error('No network');
    return `found ${key.id}`;
  });
  const shared = sharedLookup(lookup, (a, b) => a.id === b.id, 'nothing');
  expect(shared({ id: 1 })).toBe(shared({ id: 1 }));
  expect([await shared({ id: 1 }), await shared({ id: 2 }), await shared({ id: 1 })]).toEqual([
    'found 1',
    'nothing',
    'found 1',
  ]);
  expect(lookup).toHaveBeenCalledTimes(3);
});

test('nobody waits longer than the limit', async () => {
  const never = new Promise<string>(() => {});
  expect(await settleWithin(never, 5, 'late')).toBe('late');
  expect(await settleWithin(Promise.resolve('in time'), 1000, 'late')).toBe('in time');
  expect(await settleWithin(Promise.reject(new Error('x')), 60_000, 'late')).toBe('late');
});
