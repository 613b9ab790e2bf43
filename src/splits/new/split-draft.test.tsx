/*
 * Checks that splits survive the way from storage to the form and back, and that photos change a
 * form as they should. The first tests feed hand-made stored splits through savedSplit into
 * friendSplit and compare cents. The later ones run the real form, photo and save hooks together,
 * with the camera, the reading of receipts and the backend mocked. Amounts are cents in shares and
 * dollars in stored items and receipt lines.
 */
import { act, renderHook } from '@testing-library/react-native';
import { useRef } from 'react';
import type { FriendSplitShareRecord } from '@/money/records';
import { openPhoto } from '@/platform/photo-picker';
import { readPhoto } from '@/receipts/reading/read-photo';
import { scanReportReason } from '@/receipts/scan/report-reason';
import { reportScanAfterSave } from '@/receipts/scan/scan-reports';
import { friendSplit } from '../engine/friend-split';
import { plainLine } from '../engine/split-lines';
import type { StoredSplit } from '../split-data';
import { ME, newSplit, savedSplit } from './split-draft';
import { splitPhotoPlan } from './split-photo';
import { useSaveSplit } from './use-save-split';
import { type SplitForm, useSplitForm } from './use-split-form';
import type { SplitPeople } from './use-split-people';
import { useSplitPhoto } from './use-split-photo';

// Jest lifts these mocks above the imports, so the modules under test load with them already in
// place.
jest.mock('@/core/backend/client', () => ({ supabase: {} }));
// With a fixed id the seed of a new split is the same on each run, and so is whatever is derived
// from it.
jest.mock('@/platform/random', () => ({ randomUuid: () => 'made on the phone' }));
jest.mock('@/core/session/session-provider', () => ({ useSession: () => ({}) }));
jest.mock('@/core/photos/encode', () => ({
  photoTakenDate: () => null,
  attachmentPhotoBase64: async () => null,
}));
jest.mock('@/platform/photo-picker', () => ({ openPhoto: jest.fn() }));
jest.mock('@/receipts/reading/read-photo', () => ({ readPhoto: jest.fn() }));
jest.mock('@/receipts/scan/scan-reports', () => ({ reportScanAfterSave: jest.fn() }));
// Keeps the real module for reading stored splits and replaces just the two functions named below.
jest.mock('../split-data', () => ({
  ...jest.requireActual('../split-data'),
  saveSplit: async () => 's',
  justStored: () => null,
}));

/**
 * The table is the ids themselves and names are ids, so expected values can be written with plain
 * keys.
 */
const people = {
  tableOf: (ids: string[]) => ids,
  shortNameOf: (id: string) => id,
  faceOf: (id: string) => ({ name: id }),
} as unknown as SplitPeople;

type Shares = Record<string, [cents: number, weight?: number]>;

/**
 * Builds a stored split from cents per person. Whoever is listed as removed keeps a share but is
 * missing from the friends, which is how savedSplit recognises them.
 */
const stored = (mode: string, shares: Shares, items: object[], removed: string[] = []): StoredSplit => {
  // The total is the sum of the shares in dollars, so a case can't contradict itself: 333 + 333 +
  // 334 gives 10.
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

// In the equal case the odd cent belongs to cai, the last person, so it comes out right only if
// the held order is used or happens to match. In the itemised case ben pays 400 for the wine and
// half of the remaining 600, which makes 700.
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
  // The saved amounts are passed for each mode, though they matter where people pay exact amounts.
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
  // Saving again must keep the mode too, not just the cents.
  expect(save?.mode).toBe(mode);
});

test('whoever has no share of a saved split is not at its table', () => {
  // Only ben has a share, so the user is not at the table, and isn't listed as left out either.
  expect(savedSplit(stored('equal', { ben: [3900] }, [])).start).toMatchObject({
    people: ['ben'],
    outIds: [],
  });
});

// Cai keeps 1000 of the new total of 3004, and the other two share 2004, which is 1002 each. The
// exact case passes its own amounts, since the saved ones add up to 2000.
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
  // The wine stays with cai although cai was removed, and the line after it has no owners because
  // everyone left shares it.
  expect(save?.items.map(({ owners }) => owners)).toEqual(mode === 'itemised' ? [['cai'], []] : []);
});

test('exact amounts begin with those saved, in proportion after another total, and equal with another friend', async () => {
  const { start } = savedSplit(stored('shares', { [ME]: [2500, 1], ben: [7500, 3] }, []));
  // Resumed and stored, so the form starts from the amounts of the saved split.
  const options = { people, start, resumed: true, isStored: true, held: null, itemsPending: false };
  const { result } = await renderHook(() => useSplitForm(options));
  expect(result.current.amounts.cents).toEqual([2500, 7500]);
  // A quarter and three quarters of 12000 are 3000 and 9000.
  await act(async () => result.current.change({ total: '120' }));
  expect(result.current.amounts.cents).toEqual([3000, 9000]);
  // The old proportions say nothing about a third person, so 12000 starts again as three times
  // 4000.
  await act(async () => result.current.changePeople((now) => [...now, 'cai']));
  expect(result.current.amounts.cents).toEqual([4000, 4000, 4000]);
});

/** A new split with Ben, whose photo is read when it is picked. */
async function openWithReceipt(late = false) {
  const line = (name: string, price: number) => ({ ...plainLine(name, price * 100), price });
  // The voucher brings 10 + 10 down to the printed total of 15.
  const items = [line('Milk', 10), line('Bread', 10), line('Voucher', -5)];
  const moment = { date: null, time: null };
  const snapshot = { source: 'textract', lines: [], merchant: 'Coles', total: 15, items, warning: null };
  const whole = {
    kind: 'items',
    merchant: 'Coles',
    items,
    printedTotal: 15,
    cashOut: null,
    moment,
    snapshot,
  };
  // A late reading first gives a total without items; the promise beside it then brings the lines.
  const first = { kind: 'total', merchant: 'Coles', total: 15, moment, snapshot: { ...snapshot, items: [] } };
  const read = late ? { read: first, later: Promise.resolve(whole) } : { read: whole };
  // Each mocked answer serves one call, so a test can pick one photo per opened form.
  jest.mocked(readPhoto).mockResolvedValueOnce({ kind: 'receipt', ...read } as never);
  jest.mocked(openPhoto).mockResolvedValueOnce({ uri: 'file:///a.jpg', base64: 'photo' } as never);
  const start = newSplit('ben');
  // The photo hook needs the form and the form hook comes after it, so the photo gets a getter on
  // a ref. The ref is filled on each render, before any event can call the getter.
  const { result } = await renderHook(() => {
    const latest = useRef<SplitForm | null>(null);
    const photo = useSplitPhoto(
      () => latest.current!,
      () => {},
    );
    const form = useSplitForm({
      people,
      start,
      resumed: false,
      isStored: false,
      held: null,
      itemsPending: false,
    });
    latest.current = form;
    const saving = useSaveSplit({
      ...{ userId: 'ada', editing: null, sharesStay: false, form, friends: [], accounts: new Map(), photo },
      ...{ showPeople() {}, showMethods() {}, onSaved() {}, leave() {} },
    });
    return { photo, form, saving };
  });
  return result;
}

test.each([
  ['at once', false],
  ['late', true],
])('a discount that its products bear is not reported as misread, where lines come %s', async (_, late) => {
  const opened = await openWithReceipt(late);
  await act(() => opened.current.photo.pick('library'));
  await act(() => opened.current.saving.save());
  // The 500 cents of the voucher fall equally on two products of 1000, leaving 750 each and no
  // negative line.
  expect(opened.current.form.lines.items.map(({ price }) => price)).toEqual([7.5, 7.5]);
  // Takes the last call because the mock also holds those of earlier rows.
  const { snapshot, outcome } = jest.mocked(reportScanAfterSave).mock.lastCall![0];
  // The snapshot still has the voucher as its own line, so the lowered prices must not look like
  // corrections by the user.
  expect(scanReportReason(snapshot!, outcome)).toBeNull();
});

test('whoever is left out stays out when a photo brings lines', async () => {
  const opened = await openWithReceipt();
  await act(async () => opened.current.form.toggleOut(ME));
  await act(() => opened.current.photo.pick('library'));
  expect(opened.current.form.lines.items).toHaveLength(2);
  // With the user left out, ben bears the whole 1500 even though two lines have arrived.
  expect([...opened.current.form.result.cents!]).toEqual([['ben', 1500]]);
});

// Leaving somebody out and taking them back must not count as a lasting choice of the equal split.
test('a photo’s lines split the bill once whoever was left out is in again', async () => {
  const opened = await openWithReceipt();
  await act(async () => opened.current.form.toggleOut(ME));
  await act(async () => opened.current.form.toggleOut(ME));
  await act(() => opened.current.photo.pick('library'));
  expect(opened.current.form.method).toBe('items');
});

test('a photo is uploaded, replaced, removed or left alone', () => {
  const photo = { kind: 'new', uri: 'file', base64: 'data' } as const;
  // The old path goes along with the upload as the one being replaced; an unchanged path or no
  // photo on either side needs no action.
  expect(splitPhotoPlan('old', photo)).toEqual({ action: 'upload', base64: 'data', replacing: 'old' });
  expect(splitPhotoPlan('old', { kind: 'saved', path: 'old' })).toEqual({ action: 'none' });
  expect(splitPhotoPlan('old', null)).toEqual({ action: 'clear', path: 'old' });
  expect(splitPhotoPlan(null, null)).toEqual({ action: 'none' });
});
