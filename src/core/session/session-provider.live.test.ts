/*
 * Runs the real SessionProvider against a live local backend, with the app's fetch replaced by one
 * that passes requests on, refuses them, fails them or leaves them hanging. A test prepares people
 * and the stored session, starts the app by rendering the provider, and then watches what the
 * session hook returns. People's own clients play the other phones. The tests share the network
 * switches, the session store and a clock that is only ever moved forward, so each sets up its own
 * sign-in, and their order matters at the end.
 */
import { randomUUID } from 'node:crypto';
import { act, renderHook, waitFor } from '@testing-library/react-native';
import { SESSION_KEY, sessionStore, supabase } from '@/core/backend/client';
import { draftCount, saveDraft } from '@/core/drafts/draft-store';
import { fetchMyGroups } from '@/core/groups/groups';
import { comeBackToApp, signInApp, signOutApp } from '@/core/testing';
import { ask, newHouse } from '../../../local/household';
import { localTest } from '../../../local/local-test';
import { newPerson, outbox, service } from '../../../local/testing';
import { SessionProvider, useActiveMembers, useSession } from './session-provider';

/**
 * The names of these two objects must start with "mock": Jest lifts jest.mock above the
 * declarations and lets its factory refer only to outside variables named so. They are read at
 * each request, so a test can flip a switch while the app is running.
 */
const mockNetwork = {
  up: true,
  /** What is asked of these addresses is never answered. */
  silent: null as string | null,
  /** What is asked of these addresses fails. */
  broken: null as string | null,
  /** These are refused, as by a later backend that has taken a right away from this app. */
  refused: [] as string[],
  passed: 0,
  seen: [] as string[],
};
/** Holds back the answers from an address until it is released. */
const mockSlow = { address: null as string | null, release: () => {}, until: Promise.resolve() };

jest.mock('@/core/backend/fetch', () => ({
  // The order of the checks decides which switch wins: silence goes before refusal, and refusal
  // before a lost network. A refused address therefore still gets its 403 while "up" is false.
  rilvaFetch: async (...request: Parameters<typeof fetch>) => {
    const address = String(request[0]);
    mockNetwork.seen.push(address);
    if (mockNetwork.silent && address.includes(mockNetwork.silent)) return new Promise(() => {});
    if (mockNetwork.refused.some((part) => address.includes(part))) {
      return new Response(JSON.stringify({ code: '42501', message: 'permission denied' }), { status: 403 });
    }
    if (mockNetwork.up && !(mockNetwork.broken && address.includes(mockNetwork.broken))) {
      // The request goes out before the wait, so the backend has already acted while the app still
      // waits for the answer. The test of a late sign-out rests on this.
      const answer = await fetch(...request);
      if (mockSlow.address && address.includes(mockSlow.address)) await mockSlow.until;
      return answer;
    }
    // The client kit tries again for half a minute: here that goes by at once.
    mockNetwork.passed += 30_000;
    // React Native's fetch fails with this same error. Each failure has also moved the clock by
    // 30,000 ms, far beyond the 2000 ms for which the keeper takes an account as recent.
    throw new TypeError('Network request failed');
  },
}));

beforeAll(() => {
  // Kept before the spy replaces it, or the mock would call itself without end. Only Date.now is
  // moved; timers go on in real time.
  const now = Date.now;
  jest.spyOn(Date, 'now').mockImplementation(() => now() + mockNetwork.passed);
  // The client kit writes lost requests to the console.
  jest.spyOn(console, 'error').mockImplementation(() => {});
  // Signing out warns when the backend could not be told, which some tests below bring about on
  // purpose.
  jest.spyOn(console, 'warn').mockImplementation(() => {});
});
// The added clock time stays, so time never runs backwards between tests. The list of seen
// addresses stays too: a test that counts requests empties it first.
afterEach(() => {
  mockNetwork.up = true;
  mockNetwork.silent = null;
  mockNetwork.broken = null;
  mockNetwork.refused = [];
  mockSlow.address = null;
});

/** The app starts; what its screens know of the account. */
async function startApp() {
  const { result, unmount } = await renderHook(
    () => ({ ...useSession(), activeMembers: useActiveMembers() }),
    { wrapper: SessionProvider },
  );
  // Loading ends after a failed load or without a session as well, so this returns for every kind
  // of start, and the tests then look at how it went.
  await waitFor(() => expect(result.current.loading).toBe(false));
  return { known: () => result.current, close: unmount };
}

/**
 * The keeper does not wait for the work it starts on coming back, so what changes by it has to be
 * awaited with waitFor.
 */
const comeBack = () => act(async () => comeBackToApp());

async function changeStoredSession(change: object) {
  const session = JSON.parse((await sessionStore.getItem(SESSION_KEY))!);
  // Only the given fields change. The user and a refresh token that is not empty remain, so the
  // keeper still accepts this as a stored session.
  await sessionStore.setItem(SESSION_KEY, JSON.stringify({ ...session, ...change }));
}

/** The stored session needs a renewal, as after a night. */
const letSessionExpire = () => changeStoredSession({ expires_at: 1 });

test('an account is there from its sign-in to its sign-out', async () => {
  const { id, people } = await newHouse('Ada', 'Ben', 'Cleo');
  const [ada, ben] = people;
  // Ben stays in the list of members but is no longer active: three members in the order of
  // joining, two of them active.
  await ask(ben, 'leave_house', { p_house: id });
  await signOutApp();
  const { known, close } = await startApp();
  expect(known()).toMatchObject({ session: null, profile: null, house: null, loadFailed: false });

  await act(() => signInApp(ada));
  await waitFor(() => expect(known().loadedFor).toBe(ada.id));
  expect(known()).toMatchObject({ profile: { id: ada.id, name: 'Ada' }, house: { id }, isAppAdmin: false });
  expect(known().house).not.toHaveProperty('members');
  expect(known().members.map(({ user_id }) => user_id)).toEqual(people.map((person) => person.id));
  expect(known().activeMembers).toHaveLength(2);
  await act(() => known().patchProfile({ name: 'Ada L' }));
  expect(known().profile?.name).toBe('Ada L');

  saveDraft('note', 'Milk');
  await act(() => known().signOut());
  // The keeper empties the account in a zero timeout after the sign-out event, so it may still be
  // there when signOut resolves.
  await waitFor(() =>
    expect(known()).toMatchObject({ profile: null, house: null, members: [], loadedFor: null }),
  );
  expect(draftCount()).toBe(0);
  await close();
});

test('a start without a network goes on with what was known, and catches up later', async () => {
  const { id, people } = await newHouse('Ada');
  const ada = await signInApp(people[0]);
  // This first start, with a network, lets the phone keep the account that the second start has to
  // show without one.
  await (await startApp()).close();

  await letSessionExpire();
  mockNetwork.up = false;
  const { known, close } = await startApp();
  expect(known()).toMatchObject({
    session: { user: { id: ada.id } },
    profile: { name: 'Ada' },
    house: { id },
    loadedFor: ada.id,
    loadFailed: false,
  });

  // The network is still down for the app here, so this write has to reach the backend by a way
  // other than the mocked fetch.
  await ada.client.from('profiles').update({ name: 'Ada L' }).eq('id', ada.id).throwOnError();
  mockNetwork.up = true;
  // So long the client kit asks for no new token after a failure.
  mockNetwork.passed += 60_000;
  await comeBack();
  await waitFor(() => expect(known().profile?.name).toBe('Ada L'));
  await close();
});

test('an account that was never loaded is unknown, not empty', async () => {
  const eve = await newPerson('Eve');
  await signInApp(eve);
  mockNetwork.up = false;
  const { known, close } = await startApp();
  // Unlike in the test before, nothing was kept from an earlier start. The missing house means
  // nothing until loadFailed is false, or somebody with a house could be asked to set one up.
  expect(known()).toMatchObject({ session: { user: { id: eve.id } }, loadFailed: true, loadRefused: false });
  mockNetwork.up = true;
  await act(() => known().retryLoad());
  expect(known()).toMatchObject({ profile: { name: 'Eve' }, house: null, loadFailed: false });
  await close();
});

test('a session that the backend has ended signs the phone out', async () => {
  const { people } = await newHouse('Ada');
  await signInApp(people[0]);
  // With a token that still looks good, the client would hand out the stored session without
  // asking. The expired one forces a renewal, and its refusal is no network failure, so
  // launchSession answers 'signed-out' rather than 'offline'.
  await letSessionExpire();
  await people[0].client.auth.signOut({ scope: 'global' });
  const { known, close } = await startApp();
  expect(known()).toMatchObject({ session: null, house: null });
  await close();
});

test('a session that the backend knows nothing of signs the phone out, once the backend has said so', async () => {
  const { people } = await newHouse('Ada');
  await signInApp(people[0]);
  await changeStoredSession({ access_token: 'foreign', refresh_token: 'foreign' });
  mockNetwork.refused = ['/auth/v1/token'];
  const { known, close } = await startApp();
  expect(known().session).not.toBeNull();
  mockNetwork.refused = [];
  // So long the client kit asks for no new token after a failure.
  mockNetwork.passed += 60_000;
  await comeBack();
  await waitFor(() => expect(known()).toMatchObject({ session: null, house: null }));
  await close();
});

test('a session that another phone has ended is over as soon as the app is in front again', async () => {
  const { people } = await newHouse('Ada');
  const ada = await signInApp(people[0]);
  const { known, close } = await startApp();
  // First a return with nothing ended, to show that coming back alone signs nobody out.
  await comeBack();
  expect(known().session).not.toBeNull();
  // This scope spares the session of the calling client and ends the app's. The app's token has
  // not expired, so it learns of the end by asking for session_state.
  await ada.client.auth.signOut({ scope: 'others' });
  await comeBack();
  await waitFor(() => expect(known()).toMatchObject({ session: null, house: null }));
  await close();
});

localTest('what another phone has changed shows as soon as the app is in front again', async () => {
  const ada = await signInApp(await newPerson('Ada'));
  const { known, close } = await startApp();
  const email = `new.${ada.email}`;
  await ada.client.auth.updateUser({ email });
  // The change of address counts only once the codes sent to both the new and the old address are
  // confirmed.
  for (const address of [email, ada.email]) {
    const token = /\d{6}/.exec((await outbox('mailbox', address))[0]!.subject!)![0];
    await ada.client.auth.verifyOtp({ type: 'email_change', email: address, token });
  }
  const username = `ada_${ada.id.slice(0, 8)}`;
  await ask(ada, 'set_username', { p_username: username });
  // 5000 ms is more than the 2000 ms of a recent read, so the profile is read anew. The new email
  // comes another way, with the refreshed session.
  mockNetwork.passed += 5000;
  await comeBack();
  await waitFor(() => expect(known()).toMatchObject({ session: { user: { email } }, profile: { username } }));
  await close();
});

test('an account that is read anew and has not changed leaves the screens alone', async () => {
  const { id, people } = await newHouse('Ada');
  const ada = await signInApp(people[0]);
  const p_path = `${id}/${ada.id}/${randomUUID()}.jpg`;
  await ada.client.storage.from('member-photos').upload(p_path, 'a face', { contentType: 'image/jpeg' });
  await ask(ada, 'set_member_photo', { p_group: id, p_user: ada.id, p_path });
  const { result, unmount } = await renderHook(useSession, { wrapper: SessionProvider });
  // Waits for the photo as well, or its later arrival would change the value that is compared
  // below.
  await waitFor(() => expect(result.current.members[0]?.seat_photo_url).toContain(p_path));
  const before = result.current;
  await act(() => before.refreshHouse());
  // The context value is memoized, so the same object means that session, account, loading and
  // loadedFor all kept their identity and no screen rendered anew for them.
  expect(result.current).toBe(before);
  await ask(ada, 'set_house_name', { p_group: id, p_name: 'Banksia  Street' });
  await act(() => before.refreshHouse());
  expect(result.current.house?.name).toBe('Banksia Street');
  await unmount();
});

test('a housemate keeps the photo of their seat while photos cannot be read, and loses it with the photo', async () => {
  const { id, people } = await newHouse('Ada');
  const ada = await signInApp(people[0]);
  const p_path = `${id}/${ada.id}/${randomUUID()}.jpg`;
  await ada.client.storage.from('member-photos').upload(p_path, 'a face', { contentType: 'image/jpeg' });
  const seat = { p_group: id, p_user: ada.id };
  await ask(ada, 'set_member_photo', { ...seat, p_path });
  const { known, close } = await startApp();
  const photo = () => known().members[0]?.seat_photo_url;
  await waitFor(() => expect(photo()).toContain(p_path));
  // Only the photos fail while the rest of the account loads. A failed read keeps the known photo;
  // a read that succeeds and finds none removes it.
  mockNetwork.broken = '/member_photos';
  await act(() => known().refreshHouse());
  expect(photo()).toContain(p_path);
  mockNetwork.broken = null;
  await ask(ada, 'clear_member_photo', seat);
  await act(() => known().refreshHouse());
  expect(photo()).toBeUndefined();
  await close();
});

test('a late answer to signing out leaves the next person alone', async () => {
  const { people } = await newHouse('Mia', 'Priya');
  const [mia, priya] = people;
  await signInApp(mia);
  const { known, close } = await startApp();
  mockSlow.address = '/auth/v1/logout';
  mockSlow.until = new Promise((resolve) => {
    mockSlow.release = resolve;
  });
  mockNetwork.seen = [];
  // Not awaited, since the answer to the logout is held back. It still ends, because signing out
  // gives up on that step after 2000 ms.
  const leaving = known().signOut();
  await waitFor(() => expect(mockNetwork.seen.join()).toContain(mockSlow.address));
  // By now the backend says that the session has ended, as if another phone had done it.
  await comeBack();
  await act(() => leaving);
  await act(() => signInApp(priya));
  await waitFor(() => expect(known().loadedFor).toBe(priya.id));
  // The answer to Mia's sign-out arrives with Priya signed in. The reload that follows asks the
  // client for its session, so a session removed by mistake would show.
  mockSlow.release();
  await act(() => known().refreshHouse());
  expect(known()).toMatchObject({ session: { user: { id: priya.id } }, profile: { name: 'Priya' } });
  await close();
});

test('a phone whose clock is two hours fast reads the account once and renews nothing', async () => {
  const { people } = await newHouse('Ada');
  mockNetwork.passed += 2 * 60 * 60_000;
  const { known, close } = await startApp();
  mockNetwork.seen = [];
  await act(() => signInApp(people[0]));
  await waitFor(() => expect(known().loadedFor).toBe(people[0].id));
  // What would be asked besides is asked before this is answered.
  await act(async () => void (await supabase.from('profiles').select('id').throwOnError()));
  const asked = (part: string) => mockNetwork.seen.filter((address) => address.includes(part)).length;
  // No renewal, and one read of the admins, which stands for one load of the account: the events
  // around a sign-in must not start a second.
  expect([asked('grant_type=refresh_token'), asked('/app_admins')]).toEqual([0, 1]);
  await close();
});

test('a backend that refuses what the app asks is not asked without a pause', async () => {
  const { people } = await newHouse('Ada');
  await signInApp(people[0]);
  const asked = () => mockNetwork.seen.filter((address) => address.includes('/my_profile')).length;
  mockNetwork.refused = ['/my_profile', '/house_members', '/my_groups'];
  mockNetwork.seen = [];
  const { known, close } = await startApp();
  expect(known()).toMatchObject({ loadFailed: true, loadRefused: true });
  expect(asked()).toBe(1);
  // A function that refuses may know of a house that has changed, but not ten times in a row.
  for (let time = 0; time < 10; time += 1) {
    await expect(fetchMyGroups('trip')).rejects.toMatchObject({ code: '42501' });
    await act(async () => {});
  }
  // One read from the start and one for all the refusals together, since renewals after a refusal
  // are at least 30,000 ms apart.
  expect(asked()).toBe(2);
  await close();
});

test('an account that was deleted on another phone is signed out here', async () => {
  const { people } = await newHouse('Ada', 'Ben');
  await signInApp(people[1]);
  await service().rpc('svc_delete_account', { p_user: people[1].id }).throwOnError();
  const { known, close } = await startApp();
  // The start asks for the session's state only after the first load and does not wait for the
  // answer, so the account may show for a moment.
  await waitFor(() => expect(known()).toMatchObject({ session: null, house: null }));
  await close();
});

/**
 * Without throwOnError the client would return the failure in its result, and the promise would
 * not reject.
 */
const readOwnName = () => supabase.from('profiles').select('name').throwOnError();

test('without a network a read fails at once', async () => {
  await signInApp(await newPerson());
  mockNetwork.up = false;
  mockNetwork.seen = [];
  await expect(readOwnName()).rejects.toThrow('Network request failed');
  // Exactly one request: the read is not repeated, and a good token needs no renewal first.
  expect(mockNetwork.seen).toEqual([expect.stringContaining('/profiles?select=name')]);
});

test('a renewal of the session that was lost is tried anew with the next read', async () => {
  await signInApp(await newPerson('Ada'));
  await letSessionExpire();
  mockNetwork.up = false;
  await expect(readOwnName()).rejects.toThrow('Network request failed');
  mockNetwork.up = true;
  expect((await readOwnName()).data).toEqual([{ name: 'Ada' }]);
});

test('with a good session, a network that never answers holds up the start for a moment only', async () => {
  const { id, people } = await newHouse('Ada');
  await signInApp(people[0]);
  await (await startApp()).close();
  // Silences the data but not the sign-in addresses. What the first start kept has to fill the
  // screens.
  mockNetwork.silent = '/rest/v1/';
  const { known, close } = await startApp();
  expect(known()).toMatchObject({ house: { id }, profile: { name: 'Ada' }, loadFailed: false });
  await close();
});

// Last, for requests that hang go on hanging.
test('a network that never answers holds up neither the start nor signing out', async () => {
  const { id, people } = await newHouse('Ada');
  await signInApp(people[0]);
  await (await startApp()).close();
  await letSessionExpire();
  // Every address contains a slash, so the renewal of the expired session hangs as well.
  mockNetwork.silent = '/';
  const { known, close } = await startApp();
  expect(known()).toMatchObject({ house: { id }, loadFailed: false });
  // Three steps need the network, each given up after 2000 ms, so this takes about six seconds at
  // the longest before the phone forgets the session by itself.
  await act(() => known().signOut());
  await waitFor(() => expect(known()).toMatchObject({ session: null, house: null }));
  await close();
});
