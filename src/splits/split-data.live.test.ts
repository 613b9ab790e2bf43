import { waitFor } from '@testing-library/react-native';
import { newAppUser } from '@/core/testing';
import { ask } from '../../local/household';
import { newPerson, type TestPerson } from '../../local/testing';
import {
  attachSplitPhoto,
  clearSplitPhoto,
  deleteSplit,
  fetchSplit,
  readStoredSplit,
  type SaveSplitInput,
  saveSplit,
} from './split-data';
import { dropWaitingPhoto, sendSplitPhoto, sendWaitingPhotos } from './waiting-photos';

// Without pushes, as in a browser.
jest.mock('@/platform/push', () => jest.requireActual('@/platform/push.web'));

const mockFiles = new Map<string, string>();
jest.mock('@/platform/kept-files', () => ({
  keepFile: async (_: string, name: string, base64: string) => {
    mockFiles.set(name, base64);
    return name;
  },
  readKeptFile: async (uri: string) => mockFiles.get(uri) ?? null,
  removeKeptFile: async (uri: string) => void mockFiles.delete(uri),
}));

const friend = async (owner: TestPerson, name: string): Promise<string> => {
  const { data } = await owner.client
    .from('personal_friends')
    .insert({ owner_id: owner.id, name })
    .select('id')
    .single()
    .throwOnError();
  return data.id;
};
const bill = (ben: string, fields: Partial<SaveSplitInput> = {}): SaveSplitInput => ({
  description: ' Dinner ',
  totalCents: 3001,
  spentOn: '2026-10-12',
  mode: 'equal',
  shares: [
    { person: null, cents: 1501 },
    { person: ben, cents: 1500 },
  ],
  ...fields,
});

test('a bill is stored once however often it is sent, changed, and taken back', async () => {
  const ada = await newAppUser('Ada');
  const ben = await friend(ada, 'Ben');
  const key = '3f9a2c1e-0000-4000-8000-000000000000';
  const id = await saveSplit(bill(ben, { key }));
  expect(await saveSplit(bill(ben, { key, description: 'Late dinner' }))).toBe(id);

  const stored = (await fetchSplit(id))!;
  expect(stored.split).toMatchObject({ description: 'Late dinner', total: 30.01, my_share: 15.01 });
  expect(readStoredSplit(stored, ada.id).shares).toMatchObject([
    { name: 'You', cents: 1501, paid: true },
    { name: 'Ben', cents: 1500, paid: false },
  ]);
  const owed = async () => (await ada.client.from('personal_entries').select('kind, amount')).data;
  expect(await owed()).toEqual([{ kind: 'they_owe', amount: 15 }]);

  await saveSplit(bill(ben, { splitId: id, shares: [{ person: ben, cents: 3001 }] }));
  expect(await owed()).toEqual([{ kind: 'they_owe', amount: 30.01 }]);
  await expect(saveSplit(bill(ben, { totalCents: 5 }))).rejects.toThrow(
    'The shares do not add up to the total.',
  );

  await deleteSplit(id);
  expect(await owed()).toEqual([]);
  expect(await fetchSplit(id)).toBeNull();
});

test('friends of the very same name are told apart on a bill', async () => {
  const ada = await newAppUser('Ada');
  const annas: string[] = [];
  for (const username of ['anna_k', 'annakow']) {
    const row = await friend(ada, 'Anna');
    const anna = await newPerson('Anna');
    await ask(anna, 'set_username', { p_username: `${username}${Date.now() % 1_000_000}` });
    await ask(anna, 'accept_friend_invite', {
      p_code: await ask<string>(ada, 'create_friend_invite', { p_friend: row }),
    });
    annas.push(row);
  }
  const shares = annas.map((person) => ({ person, cents: 1500 }));
  const id = await saveSplit(bill('', { totalCents: 3000, shares }));
  const names = readStoredSplit((await fetchSplit(id))!, ada.id).shares.map(({ name }) => name);
  expect(names.sort()).toEqual([
    expect.stringMatching(/^Anna \(@anna_k/),
    expect.stringMatching(/^Anna \(@annakow/),
    'You',
  ]);
});

test('items keep their owners and units', async () => {
  const ada = await newAppUser('Ada');
  const ben = await friend(ada, 'Ben');
  const items = [
    { name: 'Beer', cents: 3000, owners: [ben, null], units: [2, 1], quantity: 3, unitPrice: 10 },
    { name: 'Tip', cents: 1, owners: [] },
  ];
  const id = await saveSplit(bill(ben, { mode: 'itemised', items }));
  expect(readStoredSplit((await fetchSplit(id))!, ada.id).items).toMatchObject([
    { name: 'Beer', owners: [{ name: 'You' }, { name: 'Ben' }], units: [1, 2], quantity: 3 },
    { name: 'Tip', owners: [], units: null },
  ]);
});

test('a friend who was removed keeps their share when the bill changes', async () => {
  const ada = await newAppUser('Ada');
  const [ben, cleo] = [await friend(ada, 'Ben'), await friend(ada, 'Cleo')];
  const shares = [null, ben, cleo].map((person) => ({ person, cents: 1000 }));
  const splitId = await saveSplit(bill(ben, { totalCents: 3000, shares }));
  await ada.client.from('personal_friends').delete().eq('id', cleo).throwOnError();
  const change = (mine: number, bens: number) =>
    saveSplit(
      bill(ben, {
        splitId,
        totalCents: 3004,
        mode: 'itemised',
        shares: [{ person: null, cents: mine }, ...(bens ? [{ person: ben, cents: bens }] : [])],
        items: [{ name: 'Wine', cents: 900, owners: [cleo] }],
      }),
    );
  await change(1002, 1002);
  const read = async () => readStoredSplit((await fetchSplit(splitId))!, ada.id);
  expect((await read()).shares.map(({ name, cents }) => [name, cents])).toEqual([
    ['You', 1002],
    ['Cleo', 1000],
    ['Ben', 1002],
  ]);
  expect((await read()).items).toMatchObject([{ owners: [{ name: 'Cleo' }] }]);
  await change(2004, 0);
  expect((await ada.client.from('personal_entries').select().eq('friend_id', ben)).data).toEqual([]);
  await expect(change(1502, 1502)).rejects.toThrow('The shares do not add up to the total.');
});

test('the people of a bill keep their places when one of them comes to Hovi', async () => {
  const ada = await newAppUser('Ada');
  const [ben, cleo] = [await friend(ada, 'Ben'), await friend(ada, 'Cleo')];
  const shares = [null, ben, cleo].map((person) => ({ person, cents: 1000 }));
  const id = await saveSplit(bill(ben, { totalCents: 3000, shares }));
  const { data: p_code } = await ada.client.rpc('create_friend_invite', { p_friend: ben }).throwOnError();
  await (await newPerson('Ben')).client.rpc('accept_friend_invite', { p_code }).throwOnError();
  const { shares: shown } = readStoredSplit((await fetchSplit(id))!, ada.id);
  expect(shown.map(({ name }) => name)).toEqual(['You', 'Ben', 'Cleo']);
});

test('a photo is kept with its bill, replaced and removed', async () => {
  const ada = await newAppUser('Ada');
  const id = await saveSplit(bill(await friend(ada, 'Ben')));
  const attach = (splitId: string, replacing: string | null) =>
    attachSplitPhoto({ splitId, ownerId: ada.id, base64: '/9j/4AAQ', replacing });
  const path = async () => (await fetchSplit(id))?.split.photo_path ?? null;
  await attach(id, null);
  const first = await path();
  expect(first).toMatch(new RegExp(`^${ada.id}/split-.*\\.jpg$`));
  await attach(id, first);
  expect(await path()).not.toBe(first);
  await clearSplitPhoto(id, (await path())!);
  expect(await path()).toBeNull();
  await deleteSplit(id);
  await expect(attach(id, null)).rejects.toThrow('That split is not there any more.');
});

/** The app ends while it sends a photo of a new bill, and its requests with it. */
async function endWhileSending() {
  const ada = await newAppUser('Ada');
  const id = await saveSplit(bill(await friend(ada, 'Ben')));
  const photo = { splitId: id, ownerId: ada.id, base64: '/9j/4AAQ', replacing: null };
  const network = jest.spyOn(globalThis, 'fetch').mockRejectedValue(new TypeError('Failed to fetch'));
  await sendSplitPhoto(photo).catch(() => {});
  network.mockRestore();
  return { ada, photo, path: async () => (await fetchSplit(id))?.split.photo_path };
}

test('the photo of a bill is not lost when the app ends while it is sent', async () => {
  const { ada, path } = await endWhileSending();
  await sendWaitingPhotos('somebody else');
  const network = jest.spyOn(globalThis, 'fetch').mockRejectedValue(new TypeError('Failed to fetch'));
  await sendWaitingPhotos(ada.id).catch(() => {});
  network.mockRestore();
  expect(await path()).toBeNull();
  await sendWaitingPhotos(ada.id);
  const sent = await path();
  expect(sent).toMatch(/split-.*\.jpg$/);
  expect(mockFiles.size).toBe(0);
  await sendWaitingPhotos(ada.id);
  expect(await path()).toBe(sent);
});

test('a photo that has waited doesn’t take the place of one added meanwhile', async () => {
  const { ada, photo, path } = await endWhileSending();
  await attachSplitPhoto(photo);
  const added = await path();
  await sendWaitingPhotos(ada.id);
  expect(await path()).toBe(added);
  expect(mockFiles.size).toBe(0);
});

test('a photo that has been taken off its bill doesn’t come back', async () => {
  const { ada, photo, path } = await endWhileSending();
  await dropWaitingPhoto(photo.splitId);
  await sendWaitingPhotos(ada.id);
  expect(await path()).toBeNull();
  expect(mockFiles.size).toBe(0);
});

test('a photo that is on its way is not sent a second time', async () => {
  const ada = await newAppUser('Ada');
  const splitId = await saveSplit(bill(await friend(ada, 'Ben')));
  const network = jest.spyOn(globalThis, 'fetch');
  const sending = sendSplitPhoto({ splitId, ownerId: ada.id, base64: '/9j/4AAQ', replacing: null });
  await waitFor(() => expect(mockFiles.size).toBe(1));
  await Promise.all([sending, sendWaitingPhotos(ada.id)]);
  const uploads = network.mock.calls.filter(([address]) => String(address).includes('/storage/v1/object/'));
  network.mockRestore();
  expect(uploads).toHaveLength(1);
});
