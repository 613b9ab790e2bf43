/*
 * Runs useGroup inside the real SessionProvider, with houses and trips made in the backend for
 * each test. One test takes the path through the session's own house, the other the path through a
 * given trip id, where answers can arrive out of order.
 */
import { act, renderHook, waitFor } from '@testing-library/react-native';
import { useLocalSearchParams } from 'expo-router';
import { SessionProvider, useSession } from '@/core/session/session-provider';
import { signInApp } from '@/core/testing';
import { ask, newHouse, newTrip } from '../../../local/household';
import { groupParam, myRole, useGroup } from './use-group';

// Without pushes, as in a browser.
jest.mock('@/platform/push', () => jest.requireActual('@/platform/push.web'));

/** Ada, who holds the phone, at home with Ben and on two trips. */
async function household() {
  const { id: house, people } = await newHouse('Ada', 'Ben');
  const [ada, ben] = people;
  const trips = await Promise.all([newTrip('Cleo'), newTrip('Dora')]);
  // Others made the trips, so each invite code is read through its maker's client before Ada can
  // join with it.
  for (const { id, people } of trips) {
    const { data } = await people[0].client.from('houses').select('invite_code').eq('id', id).single();
    await ask(ada, 'join_trip', { p_code: data!.invite_code });
  }
  await signInApp(ada);
  return { house, ada, ben, trips: trips.map(({ id }) => id) as [string, string] };
}

const render = (groupId?: string) =>
  renderHook(({ id }: { id?: string }) => ({ shown: useGroup(id), session: useSession() }), {
    initialProps: { id: groupId },
    wrapper: SessionProvider,
  });

test("the user's house comes from the session, and whoever left it has no role in it", async () => {
  const { house, ada, ben } = await household();
  // Ben leaves before the hook renders. His row stays among the members, which gives 2 members but
  // 1 active.
  await ask(ben, 'leave_house', { p_house: house });
  // A list is no group.
  jest.mocked(useLocalSearchParams).mockReturnValue({ group: ['a', 'b'] });
  const { result } = await render();
  await waitFor(() => expect(result.current.shown.group?.id).toBe(house));

  const { shown } = result.current;
  expect(shown).toMatchObject({ isTrip: false, loading: false, error: null });
  expect([shown.members.length, shown.active.length]).toEqual([2, 1]);
  // myRole searches only the active members, so Ben gets null although his row is still loaded.
  expect([myRole(shown, ada.id), myRole(shown, ben.id), myRole(shown, null)]).toEqual(['admin', null, null]);
  // The user's own house needs no parameter, and neither does a missing group; compared with house
  // 'x', the same group has to be named.
  expect([groupParam(shown.group, house), groupParam(shown.group, 'x'), groupParam(null, house)]).toEqual([
    '',
    `group=${house}`,
    '',
  ]);
});

test('a late answer about the trip before never takes the place of the present one', async () => {
  const { trips } = await household();
  const [first, second] = trips;
  const answer = globalThis.fetch;
  let release = () => {};
  const held = new Promise<void>((resolve) => {
    release = resolve;
  });
  let late = 0;
  // Holds back each response whose address contains the first trip's id until release is called;
  // requests for the second trip pass at once.
  globalThis.fetch = async (input, init) => {
    const response = await answer(input, init);
    if (String(input).includes(first)) {
      await held;
      late += 1;
    }
    return response;
  };
  try {
    const { result, rerender } = await render(first);
    // The first trip's answers are still held, so the switch below happens in the middle of
    // loading.
    expect(result.current.shown).toMatchObject({ group: null, loading: true });
    await rerender({ id: second });
    await waitFor(() => expect(result.current.shown.loading).toBe(false));
    expect(result.current.shown).toMatchObject({ group: { id: second }, isTrip: true });

    release();
    // Group and members are fetched side by side, so at least two held responses have to come
    // through.
    await waitFor(() => expect(late).toBeGreaterThanOrEqual(2));
    // Waiting for a session refresh gives the late answers time to reach the hook. Checked right
    // away, the group could still be right merely because they had not been handled yet.
    await act(() => result.current.session.refreshHouse());
    expect(result.current.shown.group?.id).toBe(second);
  } finally {
    // Put back even when an expectation fails, or later requests would still go through the
    // holding version.
    globalThis.fetch = answer;
  }
});
