/*
 * Drives useGroup through lost, slow and missing answers, with fetchGroup mocked and the clock
 * faked. The focus cache is the real one, so what one render keeps can be found by the next; the
 * tests use different users or ids to stay apart.
 */
import { act, renderHook } from '@testing-library/react-native';
import { resetFocusCacheMemory } from '@/core/data/focus-cache';
import * as appBuild from '@/platform/app-build';
import { fetchGroup } from './groups';
import { useGroup } from './use-group';

jest.mock('./groups', () => ({ fetchGroup: jest.fn() }));
/**
 * Deliberately not the names that withNames would make of "Ben Low": a later 'Ben' proves that
 * they were worked out anew from the profile.
 */
const mockBen = { user_id: 'ben', profile: { name: 'Ben Low' }, short_name: 'B.', full_name: 'B.' };
jest.mock('./members', () => ({ fetchGroupMembers: async () => [mockBen], activeMembers: () => [] }));
/**
 * One object, changed in place, so that a test can switch users. The house is null, which sends
 * every id through the fetch and the cache instead of the session.
 */
const mockSession = { user: { id: 'eve' } };
jest.mock('@/core/session/session-provider', () => ({
  useSession: () => ({ session: mockSession, house: null, members: [] }),
}));
// With __esModule set, the star import above is this very object, so assigning to it changes the
// build that other modules read.
jest.mock('@/platform/app-build', () => ({ __esModule: true, appBuild: 'one' }));

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

/**
 * Has the form of a record id; anything else is answered without calling fetchGroup.
 */
const SNOW = '00000000-0000-4000-8000-000000000001';

test('after a lost answer a slow network is given the time for the next', async () => {
  const group = { id: SNOW, type: 'trip' } as NonNullable<Awaited<ReturnType<typeof fetchGroup>>>;
  jest
    .mocked(fetchGroup)
    .mockRejectedValueOnce(new TypeError('Failed to fetch'))
    .mockImplementation(() => new Promise((resolve) => setTimeout(() => resolve(group), 9000)));
  const { result } = await renderHook(() => useGroup(SNOW));
  expect(result.current.phase).toBe('offline');
  // Steps of one second let React render between timers. The answer takes 9 of the 20 seconds,
  // which leaves 11 for the new try to begin.
  for (let second = 0; second < 20; second += 1) await act(async () => jest.advanceTimersByTime(1000));
  expect(result.current).toMatchObject({ phase: 'ready', group });
});

test('a trip that was seen on this phone is known without a network, also after an update of the app', async () => {
  // Another user means another cache key, so nothing kept for 'eve' can be found here.
  mockSession.user = { id: 'ada' };
  const group = { id: SNOW, type: 'trip', name: 'Snow' } as never;
  jest.mocked(fetchGroup).mockResolvedValueOnce(group);
  const online = await renderHook(() => useGroup(SNOW));
  await act(async () => jest.advanceTimersByTime(1000));
  await online.unmount();
  for (const build of ['one', 'two']) {
    // With the memory emptied, only the copy persisted on the phone can supply the trip.
    resetFocusCacheMemory();
    Object.assign(appBuild, { appBuild: build });
    jest.mocked(fetchGroup).mockRejectedValueOnce(new TypeError('Failed to fetch'));
    const offline = await renderHook(() => useGroup(SNOW));
    expect(offline.result.current).toMatchObject({ phase: 'ready', isTrip: true, group: { name: 'Snow' } });
    // By the name that this build gives him.
    expect(offline.result.current.members).toMatchObject([{ short_name: 'Ben' }]);
    await offline.unmount();
  }
});

test('a link that names no group at all leads to nothing, and no new try would change that', async () => {
  const { result } = await renderHook(() => useGroup('x'));
  await act(async () => {});
  // The id is answered with a null group and no error, hence notFound and not offline.
  expect(result.current.phase).toBe('notFound');
  // Asks about 'x' alone, since the mock may still hold the calls of earlier tests.
  expect(fetchGroup).not.toHaveBeenCalledWith('x');
});
