/*
 * Checks how flags kept on the phone, on the profile and on the house are written, read back and
 * combined. What is read depends on who is signed in, so the tests change accounts on the way. The
 * hooks keep their answers in values shared by the whole module, which makes the order of steps
 * within a test matter.
 */
import { act, renderHook, waitFor } from '@testing-library/react-native';
import { fetchGroup } from '@/core/groups/groups';
import { SessionProvider } from '@/core/session/session-provider';
import { newAppUser, signInApp } from '@/core/testing';
import { plainStore } from '@/platform/plain-store';
import { newHouse, newTrip } from '../../../local/household';
import { isFeatureOn, LAUNCHED_FEATURES, setFeature } from './house-features';
import { adoptDeviceFlag, clearHouseless, markHouseless, useHouseless } from './houseless';
import { usePreAuthTourSeen } from './pre-auth-tour';
import { fetchTripsIntroSeen, markTripsIntroSeen, shouldShowTripsIntro } from './trips-intro';

// Without pushes, as in a browser.
jest.mock('@/platform/push', () => jest.requireActual('@/platform/push.web'));

/**
 * Reads the column past the hook and its shared values, so it shows what was really saved.
 */
const houseOptional = async ({ id, client }: Awaited<ReturnType<typeof newAppUser>>) =>
  (await client.from('profiles').select('house_optional').eq('id', id).single()).data?.house_optional;

test('a flag left on the phone moves to the account, and a choice holds at once for its user alone', async () => {
  // Must stand before the hook renders: the phone's flag is read once per run.
  await plainStore.setItem('hovi:houseless:v1', 'yes');
  const ada = await newAppUser('Ada');
  const { result } = await renderHook(useHouseless, { wrapper: SessionProvider });
  await waitFor(() => expect(result.current).toBe(true));
  await act(() => adoptDeviceFlag(ada.id, false));
  expect([await houseOptional(ada), await plainStore.getItem('hovi:houseless:v1')]).toEqual([true, null]);

  // The promise is left alone on purpose of the next check: the choice must hold before the
  // profile has been saved.
  await act(() => {
    void clearHouseless(ada.id);
  });
  expect(result.current).toBe(false);
  await waitFor(async () => expect(await houseOptional(ada)).toBe(false));
  await act(() => markHouseless());
  expect([result.current, await houseOptional(ada)]).toEqual([true, true]);

  // The choice carries Ada's id and no longer counts for Ben; the phone's flag was set to false
  // when it moved, so the answer is false and not null.
  await act(async () => void (await newAppUser('Ben')));
  await waitFor(() => expect(result.current).toBe(false));
});

test('a phone whose memory of the welcome story cannot be read shows the story', async () => {
  jest.mocked(plainStore.getItem).mockRejectedValueOnce(new Error('Locked'));
  const { result } = await renderHook(usePreAuthTourSeen);
  await waitFor(() => expect(result.current).toBe(false));
});

test('a house switches the launched features, which are on until it does', async () => {
  const { id, people } = await newHouse('Ada');
  await signInApp(people[0]);
  const house = { id, features: null };
  expect(LAUNCHED_FEATURES.map(({ key }) => [key, isFeatureOn(house, key)])).toEqual([
    ['alerts', true],
    ['shopping', true],
    ['offers', true],
  ]);
  await setFeature(id, 'shopping', false);
  await setFeature(id, 'rosters', true);
  const stored = await fetchGroup(id);
  // The second write starts from the stored switches, so the first one survives it.
  expect(stored?.features).toEqual({ shopping: false, rosters: true });
  // Three reasons for off: shopping was switched off, rosters is not launched although its switch
  // is on, and an unknown key has no default.
  expect(['shopping', 'rosters', 'other'].map((key) => isFeatureOn(stored, key))).toEqual([
    false,
    false,
    false,
  ]);
});

test('the introduction to trips is for people who have seen neither it nor a trip', async () => {
  await newAppUser('Ada');
  // Null asks the account; true answers without asking.
  expect([await shouldShowTripsIntro(null), await shouldShowTripsIntro(true)]).toEqual([true, false]);
  await markTripsIntroSeen();
  expect([await fetchTripsIntroSeen(), await shouldShowTripsIntro(null)]).toEqual([true, false]);

  const trip = await newTrip('Ben');
  await signInApp(trip.people[0]);
  // False skips the stored flag, so having a trip is what decides here.
  expect(await shouldShowTripsIntro(false)).toBe(false);
});
