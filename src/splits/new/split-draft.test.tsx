import { act, renderHook } from '@testing-library/react-native';
import type { FriendSplitShareRecord } from '@/money/records';
import { friendSplit } from '../engine/friend-split';
import type { StoredSplit } from '../split-data';
import { ME, savedSplit } from './split-draft';
import { splitPhotoPlan } from './split-photo';
import { useSplitForm } from './use-split-form';
import type { SplitPeople } from './use-split-people';

jest.mock('@/core/backend/client', () => ({ supabase: {} }));
jest.mock('@/platform/random', () => ({ randomUuid: () => 'made on the phone' }));

type Shares = Record<string, [cents: number, weight?: number]>;

const stored = (mode: string, shares: Shares, items: object[], removed: string[] = []): StoredSplit => {
  const total = Object.values(shares).reduce((sum, [cents]) => sum + cents, 0) / 100;
  return {
    split: {
      id: 's',
      owner_id: 'ada',
      description: 'Dinner',
      total,
      my_share: 0,
      extra: 0,
      split_mode: mode,
      paid_by_friend_id: null,
    },
    shares: Object.entries(shares).map(([key, [cents, weight]]) => ({
      split_id: 's',
      friend_id: key === ME ? null : key,
      user_id: key === ME ? 'ada' : null,
      amount: cents / 100,
      weight: weight ?? null,
    })) as FriendSplitShareRecord[],
    items: items.map((item, position) => ({ split_id: 's', position, price: 1, for_owner: false, ...item })),
    entries: [],
    accounts: new Map(),
    friends: Object.keys(shares)
      .filter((id) => !removed.includes(id))
      .map((id) => ({ id, name: id })),
  } as unknown as StoredSplit;
};

test.each<[string, Shares, object[]]>([
  ['equal', { [ME]: [333], ben: [333], cai: [334] }, []],
  ['shares', { [ME]: [334, 1], ben: [666, 2] }, []],
  ['exact', { [ME]: [900], ben: [100] }, []],
  [
    'itemised',
    { [ME]: [300], ben: [700] },
    [
      { name: 'Wine', price: 4, friend_ids: ['ben'] },
      { name: 'Rest of the bill', price: 6, friend_ids: [] },
    ],
  ],
])('a saved split (%s) opens with the shares that it has', (mode, shares, items) => {
  const { start, held } = savedSplit(stored(mode, shares, items));
  const { cents, save } = friendSplit({
    ...start,
    totalCents: Number(start.total) * 100,
    table: start.people,
    meKey: ME,
    held,
    amounts: start.exactState.cents,
  });
  expect(Object.fromEntries(cents!)).toEqual(
    Object.fromEntries(Object.entries(shares).map(([key, [own]]) => [key, own])),
  );
  expect(save?.mode).toBe(mode);
});

test('whoever has no share of a saved split is not at its table', () => {
  expect(savedSplit(stored('equal', { ben: [3900] }, [])).start).toMatchObject({
    people: ['ben'],
    outIds: [],
  });
});

test.each([
  ['equal', {}, { [ME]: 1002, ben: 1002 }],
  ['shares', {}, { [ME]: 1002, ben: 1002 }],
  ['exact', { amounts: { [ME]: 1000, ben: 1004 } }, { [ME]: 1000, ben: 1004 }],
  ['itemised', {}, { [ME]: 1002, ben: 1002 }],
])('whoever was removed keeps their share of a split (%s) whose total changes', (mode, changes, left) => {
  const shares: Shares = { [ME]: [1000], ben: [1000], cai: [1000] };
  const { start, held } = savedSplit(
    stored(mode, shares, [{ name: 'Wine', price: 9, friend_ids: ['cai'] }], ['cai']),
  );
  const { cents, save } = friendSplit({
    ...start,
    totalCents: 3004,
    table: start.people,
    kept: new Map(start.removed.map((friend) => [friend.key, friend.cents])),
    meKey: ME,
    held,
    amounts: start.exactState.cents,
    ...changes,
  });
  expect(Object.fromEntries(cents!)).toEqual(left);
  expect(save?.items.map(({ owners }) => owners)).toEqual(mode === 'itemised' ? [['cai'], []] : []);
});

test('exact amounts begin with those saved, in proportion after another total, and equal with another friend', async () => {
  const { start } = savedSplit(stored('shares', { [ME]: [2500, 1], ben: [7500, 3] }, []));
  const people = {
    tableOf: (ids: string[]) => ids,
    shortNameOf: (id: string) => id,
  } as unknown as SplitPeople;
  const options = { people, start, resumed: true, isStored: true, held: null, itemsPending: false };
  const { result } = await renderHook(() => useSplitForm(options));
  expect(result.current.amounts.cents).toEqual([2500, 7500]);
  await act(async () => result.current.change({ total: '120' }));
  expect(result.current.amounts.cents).toEqual([3000, 9000]);
  await act(async () => result.current.changePeople((now) => [...now, 'cai']));
  expect(result.current.amounts.cents).toEqual([4000, 4000, 4000]);
});

test('a photo is uploaded, replaced, removed or left alone', () => {
  const photo = { kind: 'new', uri: 'file', base64: 'data' } as const;
  expect(splitPhotoPlan('old', photo)).toEqual({ action: 'upload', base64: 'data', replacing: 'old' });
  expect(splitPhotoPlan('old', { kind: 'saved', path: 'old' })).toEqual({ action: 'none' });
  expect(splitPhotoPlan('old', null)).toEqual({ action: 'clear', path: 'old' });
  expect(splitPhotoPlan(null, null)).toEqual({ action: 'none' });
});
