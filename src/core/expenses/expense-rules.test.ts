import type { ExpenseChangeMode } from '@/core/records';
import { settleWithin } from '@/core/settle-within';
import { canBeSentLater } from './can-be-sent-later';
import {
  andList,
  canChangeCategory,
  type ExpenseAccess,
  expenseAccess,
  expenseApprovers,
  expenseChangeMode,
  orList,
} from './change-rules';
import { flushOrder, parseQueue, type QueueItem } from './queue-items';
import { sharedLookup } from './shared-lookup';

const member = (
  user_id: string,
  fields: { role?: 'admin'; left?: boolean; spot?: 'open' | 'claimed' } = {},
) => ({
  user_id,
  role: fields.role ?? ('member' as const),
  left_at: fields.left ? '2025-01-01' : null,
  profile: { is_placeholder: Boolean(fields.spot), merged_into: fields.spot === 'claimed' ? 'x' : null },
});
const members = [
  member('ada', { role: 'admin' }),
  member('ben'),
  member('gone', { left: true }),
  member('spot', { spot: 'open' }),
  member('claimed', { spot: 'claimed' }),
  member('boss', { role: 'admin' }),
];
const expense = (created_by: string, paid_by: string, settlement_id: string | null = null) => ({
  created_by,
  paid_by,
  settlement_id,
});

test.each([
  ['ben', 'claimed', ['ben', 'claimed']],
  ['ben', 'ben', ['ben']],
  ['ben', 'spot', ['ben']],
  ['gone', 'spot', ['ada', 'boss']],
])('of an expense by %s that %s paid, %j decide', (creator, payer, approvers) => {
  expect(expenseApprovers(expense(creator, payer), members)).toEqual(approvers);
});

test('somebody whom nobody here knows yet has joined, not left: no admin decides in their place', () => {
  expect(expenseApprovers(expense('new', 'new'), members)).toEqual([]);
  expect(expenseAccess(expense('new', 'gone'), 'ada', members, 'ask')).toBe('request');
});

test.each<[string | null, ExpenseChangeMode, ExpenseAccess]>([
  ['ben', 'owners', 'owner'],
  ['ada', 'anyone', 'direct'],
  ['ada', 'ask', 'request'],
  ['ada', 'owners', 'none'],
  ['gone', 'anyone', 'none'],
  [null, 'anyone', 'none'],
])('%s may change an expense of ben under "%s": %s', (userId, mode, access) => {
  expect(expenseAccess(expense('ben', 'gone'), userId, members, mode)).toBe(access);
  expect(expenseAccess(expense('ben', 'gone', 'settled'), userId, members, mode)).toBe('none');
});

test('any active member changes the category until the expense is settled', () => {
  const may = (userId: string | null, settlement: string | null = null) =>
    canChangeCategory(expense('ben', 'ben', settlement), userId, members);
  expect([may('ada'), may('gone'), may(null), may('ben', 'settled')]).toEqual([true, false, false, false]);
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
