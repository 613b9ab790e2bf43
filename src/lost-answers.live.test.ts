/*
 * Runs writes whose answers are dropped on the way back, and checks that trying again neither
 * stores them twice nor reports a false failure. `withLostAnswers` replaces `fetch` for the length
 * of one call: the request still goes out, and its answer is withheld. Tests typically pass a
 * write through it, repeat the write with `fetch` restored, and look at the stored rows with
 * `rowsOf`. Others let a single answer get lost and expect no error at all, or check the words
 * shown when the backend refuses.
 */
import { randomUUID } from 'node:crypto';
import { wasSavedAfterAll } from '@/core/backend/being-saved';
import { deleteComment, postComment, restoreComment, setPinnedMessage } from '@/core/comments/comments';
import {
  changeExpenseCategory,
  requestExpenseDelete,
  setExpenseChangeMode,
} from '@/core/expenses/change-requests';
import { setGroupNote, setHouseName, updateGroupSettings } from '@/core/groups/groups';
import { addPlaceholderMember } from '@/core/groups/placeholders';
import { markAllRead } from '@/core/inbox/notifications';
import { acceptHouseInvite, inviteEach, inviteUserToGroup } from '@/core/invitations/group-invitations';
import { blockUser } from '@/core/people/friendships';
import { uploadPersonalPhoto } from '@/core/photos/personal-photos';
import { createSignedAddresses } from '@/core/photos/signed-addresses';
import { NOTHING_CHANGED, problemWords } from '@/core/problems';
import { atHome, signInApp } from '@/core/testing';
import { sendChatMessage } from '@/feedback/chat/chat-data';
import { addEntry } from '@/friends/ledger/ledger-entries';
import { createFriend, createFriendInvite, deleteFriend } from '@/friends/ledger/ledger-friends';
import { addAssetContributions, createSharedAsset } from '@/house/assets/asset-data';
import { setHouseRole } from '@/house/leaving/house-role';
import { leaveHouse } from '@/house/leaving/leave-house';
import { removeMember } from '@/house/members/removal';
import { sendAlert } from '@/messages/alerts/alert-data';
import { setMeal } from '@/messages/meal/meal-data';
import { logAbsence } from '@/routines/away/absence-data';
import { createRoster } from '@/routines/rosters/roster-data';
import {
  addShoppingItem,
  fetchShoppingItems,
  restoreShoppingItems,
  setShoppingItemDone,
} from '@/routines/shopping/shopping-data';
import { createTrip, deleteTrip, leaveTrip } from '@/trips/model/trip-data';
import { ask, moveIn, spend, travelTogether } from '../local/household';
import { newPerson } from '../local/testing';

const AT = '2026-03-04';
const TRIP = {
  name: 'Snow',
  currency: 'AUD',
  startDate: AT,
  endDate: null,
  destination: null,
  cover: 'snow' as const,
};

/**
 * Writes are carried out, but their answers get lost, or a gateway's page comes in their place. From the first one on
 * nothing is heard at all, unless `reads` still are, or only so many get lost.
 */
async function withLostAnswers(
  save: () => Promise<unknown>,
  most = Number.POSITIVE_INFINITY,
  reads = false,
): Promise<unknown> {
  // Taken before the spy is in place; the mock needs it to send the request, and would call itself
  // without it.
  const real = globalThis.fetch;
  let lost = 0;
  jest.spyOn(globalThis, 'fetch').mockImplementation(async (input, init) => {
    // Awaited before anything is dropped, so the backend has dealt with a write by the time its
    // caller hears of a failure.
    const answer = await real(input, init);
    // A request without a method in `init` counts as a GET. Requests outside the two paths are no
    // writes, but they are lost like reads once a write has been.
    const isWrite =
      /\/(rest|storage)\/v1\//.test(String(input)) && !['GET', 'HEAD'].includes(init?.method ?? 'GET');
    // By default reads pass until the first write, and from then on everything is lost. With
    // `most` at 1 that write alone is lost, as `lost` then equals `most`. With `reads` only writes
    // lose their answers.
    if ((!isWrite && (reads || !lost)) || lost === most) return answer;
    lost += 1;
    // Chance picks between a broken connection and a gateway's page, so the code under test has to
    // treat both as an unknown outcome.
    if (Math.random() < 0.5) throw new TypeError('Failed to fetch');
    return new Response('<html>502 Bad Gateway</html>', { status: 502 });
  });
  try {
    // The error is returned and not thrown, so that a test can look at it. The `await` is needed:
    // without it `finally` would bring the real `fetch` back while the write is still under way.
    return await save().catch((error) => error);
  } finally {
    jest.restoreAllMocks();
  }
}

type Home = Awaited<ReturnType<typeof atHome>>;

/**
 * Asks with the client of `ada`, whoever the app is signed in as. `throwOnError` keeps a failed
 * query from passing for an empty result.
 */
const rowsOf = async ({ ada }: Home, table: string, filter: Record<string, unknown>) =>
  (await ada.client.from(table).select('*').match(filter).throwOnError()).data;

// The columns are the name, the table, a preparation and a filter for the rows to count. The
// preparation runs with answers intact and returns the write itself, so that only this write meets
// the loss.
test.each<[string, string, (home: Home) => Promise<() => Promise<unknown>>, (home: Home) => object]>([
  [
    'an alert',
    'house_alerts',
    async ({ id: house, ada }) =>
      () =>
        sendAlert(house, ada.id, 'Water is off', null),
    ({ id: house }) => ({ house_id: house }),
  ],
  [
    'a comment',
    'expense_comments',
    async ({ id: house, ada, ben }) => {
      // Has to stand outside the returned function, or the second try would comment on another
      // expense.
      const expenseId = await spend(ada, house, { [ben.id]: 1000 });
      return () => postComment({ groupId: house, expenseId, authorId: ada.id, body: 'Thanks', members: [] });
    },
    ({ id: house }) => ({ house_id: house }),
  ],
  [
    'a request',
    'expense_edits',
    async ({ id: house, ada, ben }) => {
      // The house asks before changes and the expense is entered by `ben`, so a deletion by `ada`
      // is stored as a pending request.
      await setExpenseChangeMode(house, 'ask');
      const expenseId = await spend(ben, house, { [ada.id]: 1000 });
      return () => requestExpenseDelete(expenseId, ada.id);
    },
    ({ id: house, ada }) => ({ house_id: house, edited_by: ada.id, status: 'pending' }),
  ],
  [
    'a friend',
    'personal_friends',
    async ({ ada }) =>
      () =>
        createFriend({ ownerId: ada.id, name: 'Zoe' }),
    ({ ada }) => ({ owner_id: ada.id }),
  ],
  [
    'a seat',
    'house_members',
    async ({ id: house }) =>
      () =>
        addPlaceholderMember(house, 'Quentin'),
    ({ id: house }) => ({ house_id: house, role: 'member' }),
  ],
  [
    'time away without an end',
    'absences',
    async ({ id: house, ada }) =>
      () =>
        logAbsence(house, ada.id, { user_id: ada.id, away_start: AT, away_end: null }),
    ({ id: house }) => ({ house_id: house }),
  ],
  [
    'a roster',
    'rosters',
    async ({ id: house, ada }) =>
      () =>
        createRoster({
          houseId: house,
          name: 'Bins',
          icon: 'trash',
          mode: 'rotation',
          cadence: 'weekly',
          weekdayAssignments: {},
          rotation: [ada.id],
          anchorDate: AT,
        } as unknown as Parameters<typeof createRoster>[0]),
    ({ id: house }) => ({ house_id: house }),
  ],
])('%s whose answer got lost is stored once by the next try', async (_, table, prepare, filter) => {
  const home = await atHome();
  const save = await prepare(home);
  // Matching rows may exist before the write, so the test counts one more than before and not one
  // in all.
  const before = (await rowsOf(home, table, filter(home) as Record<string, unknown>)).length;
  const error = await withLostAnswers(save);
  // Although `nothingChanged` is passed, the words must not promise it: after a lost answer nobody
  // knows whether the write was stored.
  expect(problemWords({ error, nothingChanged: true }).message).toBe(
    'It may have been saved. Check your connection and try again.',
  );
  // Repeats the write with the same values. The test hands over no id or form, so the repetition
  // has to be recognized without its help.
  await save();
  expect(await rowsOf(home, table, filter(home) as Record<string, unknown>)).toHaveLength(before + 1);
});

test('an alert that is corrected after its answer got lost stands once', async () => {
  const home = await atHome();
  // The same object goes with both sends. It is what ties them together, since the text differs,
  // and the second is expected to take the place of the first.
  const form = {};
  const send = (text: string) => sendAlert(home.id, home.ada.id, text, null, form);
  await withLostAnswers(() => send('Water is of'));
  await send('Water is off');
  const alerts = await rowsOf(home, 'house_alerts', { house_id: home.id });
  expect(alerts?.map(({ body }) => body)).toEqual(['Water is off']);
});

test.each([
  ['is there once', false, ['Snow']],
  ['stays if somebody has joined it', true, ['Snow', 'Snwo']],
])('a trip that is renamed after its answer got lost %s', async (_, joined, names) => {
  const home = await atHome();
  // Shared by both calls of `start`, so the second can be known as a correction of the first
  // although the name has changed.
  const form = {};
  const start = (name: string) => createTrip(home.ada.id, { ...TRIP, name }, form);
  const trips = () => rowsOf(home, 'houses', { type: 'trip' });
  await withLostAnswers(() => start('Snwo'));
  // The code comes from the stored row, because the answer that would have brought it was lost.
  // Once `Ben` is in, the first trip must stay, and the new name makes a second one.
  if (joined) await ask(await newPerson('Ben'), 'join_trip', { p_code: (await trips())![0]!.invite_code });
  await start('Snow');
  // Sorted because the query asks for no order.
  expect((await trips())?.map(({ name }) => name).sort()).toEqual(names);
});

test('a shared asset, who chipped in, and items put back on the list are there once', async () => {
  const home = await atHome();
  const { id: house, ada } = home;
  const asset = { houseId: house, name: 'Sofa', price: 100, lifeMonths: 12, createdBy: ada.id };
  await withLostAnswers(() => createSharedAsset(asset));
  // The second try has to return the id of the asset already stored; the count below shows that
  // there is one.
  const id = await createSharedAsset(asset);
  expect(await rowsOf(home, 'shared_assets', { house_id: house })).toHaveLength(1);
  const shares = [{ userId: ada.id, amount: 100 }];
  // Given twice on purpose: the repetition must not throw.
  await addAssetContributions(id, shares);
  await addAssetContributions(id, shares);

  const item = { id: crypto.randomUUID(), houseId: house, name: 'Milk', addedBy: ada.id };
  await addShoppingItem(item);
  await addShoppingItem(item);
  const list = await fetchShoppingItems(house);
  // The items are still on the list when they are put back, so a restore that inserts blindly
  // would fail or double them.
  await restoreShoppingItems(list);
  expect(await fetchShoppingItems(house)).toEqual(list);
});

test('one lost answer is made up for without a word', async () => {
  const home = await atHome();
  const { id: house, ada, ben } = home;
  // What the steps work on is made beforehand, while answers still arrive.
  const expense = await spend(ada, house, { [ben.id]: 1000 });
  const { id: comment } = await postComment({ groupId: house, authorId: ada.id, body: 'Hello', members: [] });
  const friend = await createFriend({ ownerId: ada.id, name: 'Zoe' });
  const { id: seat } = await addPlaceholderMember(house, 'Quentin');
  const message = {
    messageId: randomUUID(),
    threadId: null,
    kind: 'help' as const,
    body: 'Hello',
    photos: [],
  };
  const photo = await uploadPersonalPhoto(ada.id, 'cGhvdG8=');
  const { sign } = createSignedAddresses('personal');
  // The order matters, as the steps share their data: the comment is deleted before it is put
  // back, the friend is invited before being deleted, and `ben` gets his role before he is
  // blocked.
  const steps: [string, () => Promise<unknown>][] = [
    ['photo to see', async () => (await sign([photo])).get(photo)?.length || Promise.reject(new Error())],
    ['note', () => setGroupNote(house, 'Bins on Monday', '')],
    ['name', () => setHouseName(house, 'Tree house')],
    ['features', () => updateGroupSettings(house, { features: { alerts: false } })],
    ['pin', () => setPinnedMessage(house, comment)],
    ['deleted comment', () => deleteComment(comment)],
    ['comment put back', () => restoreComment(comment)],
    ['category', () => changeExpenseCategory(expense, 'groceries')],
    ['role', () => setHouseRole(house, ben.id, 'admin')],
    ['photo', () => uploadPersonalPhoto(ada.id, 'cGhvdG8=')],
    ['invitation', () => createFriendInvite(friend.id)],
    ['deleted friend', () => deleteFriend(friend, [])],
    ['support', () => sendChatMessage(message)],
    ['read inbox', () => markAllRead(new Date().toISOString())],
    ['dinner', () => setMeal(house, ada.id, 'Laksa')],
    ['trip', () => createTrip(ada.id, TRIP)],
    ['member taken out', () => removeMember(house, seat)],
    ['block', () => blockUser(ben.id)],
  ];
  const failed: string[] = [];
  // With one loss at most, the write is carried out, its answer vanishes, and whatever follows is
  // heard. A step that still ends in an error is noted by name, so one run shows all that failed.
  for (const [name, step] of steps) if ((await withLostAnswers(step, 1)) instanceof Error) failed.push(name);
  expect(failed).toEqual([]);
  // Guards against a success that was bought with a second trip.
  expect(await rowsOf(home, 'houses', { type: 'trip' })).toHaveLength(1);
});

test('what is found to be stored is not said to have failed', async () => {
  const { id: house, ada } = await atHome();
  const id = randomUUID();
  // Run in this order, since the second step ticks off the item that the first one adds.
  const steps = [
    () => addShoppingItem({ id, houseId: house, name: 'Milk', addedBy: ada.id }),
    () => setShoppingItemDone(id, true),
    () => postComment({ groupId: house, authorId: ada.id, body: 'Hello', members: [] }),
  ];
  for (const step of steps) {
    // Every write loses its answer, however often it is tried, while reads come through. A step
    // can therefore succeed only by finding out what is stored.
    expect(await withLostAnswers(step, Number.POSITIVE_INFINITY, true)).not.toBeInstanceOf(Error);
  }
  expect(await fetchShoppingItems(house)).toMatchObject([{ id, done: true }]);
  // Nothing is stored of what never got out.
  const fetched = globalThis.fetch;
  // Unlike `withLostAnswers`, this throws before a PATCH is sent. Reads still work and show the
  // item as done, which is not what was asked for, so the failure has to be reported.
  const network = jest.spyOn(globalThis, 'fetch').mockImplementation(async (input, init) => {
    if (init?.method !== 'PATCH') return fetched(input, init);
    throw new TypeError('Failed to fetch');
  });
  await expect(setShoppingItemDone(id, false)).rejects.toMatchObject({
    message: expect.stringContaining('Failed to fetch'),
  });
  network.mockRestore();
});

test('somebody invited to a trip counts as invited, though two answers got lost', async () => {
  const { ada } = await atHome();
  const trip = await createTrip(ada.id, TRIP);
  const friend = await newPerson('Cleo');
  const invite = () => inviteEach([friend.id], (id) => inviteUserToGroup(trip.id, id));
  // An error would be returned in place of the list, so the comparison with an empty one fails for
  // it too.
  expect(await withLostAnswers(invite, 2)).toEqual([]);
});

test('after a reload it is known whether what was being saved is stored', async () => {
  const { ada } = await atHome();
  const friend = await createFriend({ ownerId: ada.id, name: 'Zoe' });
  // A function, so that each entry gets an id of its own and the second is no repetition of the
  // first.
  const iou = () => ({
    id: randomUUID(),
    ownerId: ada.id,
    friendId: friend.id,
    kind: 'they_owe' as const,
    amountCents: 1250,
    occurredOn: AT,
  });
  // A page that closes ends its requests.
  await withLostAnswers(() => addEntry(iou()));
  // The entry reached the backend and only its answer was lost, hence true. After the next entry,
  // which is answered, it is false again.
  expect(await wasSavedAfterAll()).toBe(true);
  await addEntry(iou());
  expect(await wasSavedAfterAll()).toBe(false);
});

test('leaving and deleting again after a lost answer succeed', async () => {
  const home = await atHome();
  const people = [home.ada, await newPerson('Cleo')];
  // The second trip is made with the people in reverse, so `Cleo` comes first there. `ada` deletes
  // the one trip and leaves the other.
  const [own, others] = [await travelTogether(people), await travelTogether([...people].reverse())];
  for (const step of [
    () => deleteTrip(own),
    () => leaveTrip(others),
    () => leaveHouse({ id: home.id, currency: 'AUD' }, home.ada.id),
  ]) {
    // Reads are lost as well here, so the step cannot find out how it went and has to fail. The
    // try after it meets a trip or house already gone and must still succeed.
    expect(await withLostAnswers(step)).toBeInstanceOf(Error);
    await step();
  }
  // Without a lost answer before it, the refusal stands.
  await expect(leaveTrip(others)).rejects.toMatchObject({ code: 'WT006' });
});

test('what the backend refuses tells why', async () => {
  const { id: house, ben, ada } = await atHome();
  const other = await moveIn([await newPerson('Olga')]);
  // From here on the app's own functions act for `ben`, while `ada` is passed to `spend` by name.
  await signInApp(ben);
  const expense = await spend(ada, house, { [ben.id]: 1000 });
  // Turns a refusal into the words a person would read. A call that is wrongly let through yields
  // a null error, whose words are then compared just the same.
  const refused = async (call: Promise<unknown>) => {
    const error = await call.then(
      () => null,
      (thrown) => thrown,
    );
    return problemWords({ error, nothingChanged: true }).message;
  };
  expect(await refused(setHouseName(house, 'Mine'))).toBe(
    `Only an admin can rename the house. ${NOTHING_CHANGED}`,
  );
  expect(await refused(acceptHouseInvite(other))).toMatch(/invite.* Nothing was changed\.$/);
  expect(await refused(setExpenseChangeMode(house, 'ask'))).toBe(
    `Only an admin can change this. ${NOTHING_CHANGED}`,
  );
  expect(await refused(sendAlert(other, ben.id, 'Hello', null))).toBe(
    `You no longer have access to that. ${NOTHING_CHANGED}`,
  );
  expect(expense).toBeTruthy();
});
