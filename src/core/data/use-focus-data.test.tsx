/*
 * Drives the loading hook and its cache through the course of slow, failing and overlapping
 * fetches. Each test mounts one or more screens over fetchers whose answers it gives by hand, so
 * it alone decides which fetch ends first. Time is faked and moves only through the helper for it,
 * which makes merge delays, retries and ages exact. The cache module is shared by the screens and
 * the tests, so it is emptied before each test. The last group calls the cache directly, without a
 * screen.
 */
import { act, renderHook } from '@testing-library/react-native';
import { useFocusEffect, useIsFocused } from 'expo-router';
import { type EffectCallback, useEffect } from 'react';
import { sessionEnded } from '@/core/session/session-end';
import * as appBuild from '@/platform/app-build';
import { dataChanged } from './data-changed';
import {
  clearFocusCache,
  deserialise,
  MAX_PERSIST_CHARS,
  readMemory,
  readPersisted,
  resetFocusCacheMemory,
  serialise,
  shouldRefetch,
  withRoom,
  writeMemory,
  writePersisted,
} from './focus-cache';
import { useFocusData } from './use-focus-data';

// A plain object that can be changed, so that a later test can put another build in place while
// the cache module is loaded.
jest.mock('@/platform/app-build', () => ({ __esModule: true, appBuild: 'first' }));

type Props = {
  fetcher: () => Promise<string>;
  on?: unknown;
  cacheKey?: string;
  persist?: boolean;
  beside?: boolean;
  focused?: boolean;
};

/** Answers that the test gives when it likes, in the order in which they were asked for. */
function backend() {
  // The index is the order of asking: `asked[0]` is the fetch of the mount, later ones come from
  // refreshes, writes or retries. Answering inside `act` lets the state updates that follow settle
  // before the test looks.
  const asked: { answer: (value: string) => Promise<void>; fail: (error?: object) => Promise<void> }[] = [];
  const fetcher = () =>
    new Promise<string>((resolve, reject) => {
      asked.push({
        answer: (value) => act(async () => resolve(value)),
        fail: (error = { message: 'No network', code: '' }) => act(async () => reject(error)),
      });
    });
  return { asked, fetcher };
}

/**
 * Losing focus changes a dependency, so React runs the cleanup of the effect; this is what cancels
 * a merged reload and a pending retry in the hook.
 */
function useEffectInFocus(effect: EffectCallback) {
  const focused = useIsFocused();
  useEffect(() => {
    if (focused) return effect();
  }, [effect, focused]);
}

const screenWith = async (initialProps: Props) => {
  const use = ({ fetcher, on, focused = true, ...options }: Props) => {
    // Set anew at each render, since screens mounted together share this one mock and each must
    // see its own focus.
    jest.mocked(useIsFocused).mockReturnValue(focused);
    return useFocusData(fetcher, [on], options);
  };
  const { result, rerender, unmount } = await renderHook(use, { initialProps });
  return { shown: () => result.current, rerender, unmount };
};
const pass = (ms: number) => act(async () => jest.advanceTimersByTime(ms));

// The counter behind `Moment` runs on through all tests; only the moment of the last change goes
// back to 0, so that no new entry counts as stale at the start.
beforeEach(async () => {
  jest.useFakeTimers();
  resetFocusCacheMemory();
  await clearFocusCache();
  jest.mocked(useFocusEffect).mockImplementation(useEffectInFocus);
});
afterEach(() => jest.useRealTimers());

test('a late answer about something else is never shown, with a key or without', async () => {
  // Without a key both stamps have the key undefined, so only the sequence number can turn the
  // late answer away: moving on sets `shown` to 1, and fetch 1 is not above it.
  for (const keyed of [false, true]) {
    const { asked, fetcher } = backend();
    const key = (month: string) => (keyed ? `ada:${month}` : undefined);
    const { shown, rerender } = await screenWith({ fetcher, on: 'march', cacheKey: key('march') });
    await rerender({ fetcher, on: 'april', cacheKey: key('april') });
    expect(shown()).toMatchObject({ data: null, loading: true });
    await asked[1]!.answer('april');
    await asked[0]!.answer('march');
    expect(shown()).toMatchObject({ data: 'april', loading: false });
    expect(readMemory('ada:march')).toBeNull();
  }
});

test('a failure leaves what is shown, until the next success', async () => {
  const { asked, fetcher } = backend();
  const { shown } = await screenWith({ fetcher });
  await asked[0]!.answer('old');
  let pull!: Promise<void>;
  // The braces keep the promise from `act`, which would otherwise wait for a fetch that is
  // answered only further down.
  await act(async () => {
    pull = shown().pullToRefresh();
  });
  expect(shown().refreshing).toBe(true);
  await asked[1]!.fail();
  await act(() => pull);
  expect(shown()).toMatchObject({ data: 'old', loading: false, refreshing: false });
  // The failure was a plain object; the hook has to turn it into a real Error and keep its
  // message.
  expect(shown().error).toBeInstanceOf(Error);
  expect(shown().error?.message).toBe('No network');
  await act(async () => void shown().refresh());
  await asked[2]!.answer('new');
  expect(shown()).toMatchObject({ data: 'new', error: null });
});

test('on a slow network whoever presses again gets the first answer, and never an older one after it', async () => {
  const { asked, fetcher } = backend();
  const { shown } = await screenWith({ fetcher, cacheKey: 'ada:home' });
  // With the load of the mount, four fetches now run, numbered 1 to 4.
  for (let press = 0; press < 3; press += 1) await act(async () => void shown().refresh());
  await asked[1]!.answer('second');
  expect(shown()).toMatchObject({ data: 'second', loading: false });
  await asked[0]!.answer('first');
  expect(shown().data).toBe('second');
  await asked[3]!.fail();
  expect(shown().error).not.toBeNull();
  // Fetch 3 is not the latest, but it is newer than the shown fetch 2 and nothing was written
  // since it began, so it also clears the error of fetch 4.
  await asked[2]!.answer('third');
  expect(shown()).toMatchObject({ data: 'third', error: null });
});

test('what was written since an answer was asked for may be missing in it, and the failure stays', async () => {
  const { asked, fetcher } = backend();
  const { shown } = await screenWith({ fetcher });
  dataChanged();
  await pass(50);
  await asked[1]!.fail();
  // Still shown, as nothing newer is, but a write came after this fetch began and the newer fetch
  // failed: clearing the error would hide that the write may be missing.
  await asked[0]!.answer('from before');
  expect(shown()).toMatchObject({ data: 'from before', error: { message: 'No network' } });
});

test('what one screen has loaded shows on all that share it, and never gives way to something older', async () => {
  const [below, above] = [backend(), backend()];
  const first = await screenWith({ fetcher: below.fetcher, cacheKey: 'ada:trip' });
  const second = await screenWith({ fetcher: above.fetcher, cacheKey: 'ada:trip' });
  await above.asked[0]!.answer('renamed');
  expect(first.shown().data).toBe('renamed');
  // The lower screen's own tracker accepts this answer; it is the order of its start, earlier than
  // that of the renamed one, that keeps it off the screen and out of memory.
  await below.asked[0]!.answer('as it was');
  expect([first.shown().data, second.shown().data]).toEqual(['renamed', 'renamed']);
});

test('writes elsewhere cost one fetch, and only while somebody looks', async () => {
  const { asked, fetcher } = backend();
  const props = { fetcher, cacheKey: 'ada:home' };
  const { rerender } = await screenWith(props);
  await asked[0]!.answer('one');
  await pass(10);
  for (let write = 0; write < 3; write += 1) dataChanged();
  // The first write starts the 50 ms and the others join it: nothing at 49, one fetch at 50.
  await pass(49);
  expect(asked).toHaveLength(1);
  await pass(1);
  expect(asked).toHaveLength(2);
  await asked[1]!.answer('two');

  await pass(10);
  dataChanged();
  // Leaving cancels the merged reload, but the entry stays older than the write, so coming back
  // fetches at once whatever its age.
  await rerender({ ...props, focused: false });
  await pass(100);
  expect(asked).toHaveLength(2);
  await rerender({ ...props, focused: true });
  expect(asked).toHaveLength(3);
  await asked[2]!.answer('three');

  await rerender({ ...props, focused: false });
  // Away for 29 s the result is still younger than the 30 s limit; one more second brings its age
  // to exactly 30 s, which counts as old.
  await pass(29_000);
  await rerender({ ...props, focused: true });
  expect(asked).toHaveLength(3);
  await rerender({ ...props, focused: false });
  await pass(1000);
  await rerender({ ...props, focused: true });
  expect(asked).toHaveLength(4);
});

test('without a network the last stored result shows, and never over a fetched one', async () => {
  await writePersisted('ada:home', 'stored');
  const offline = backend();
  const first = await screenWith({ fetcher: offline.fetcher, cacheKey: 'ada:home', persist: true });
  expect(first.shown()).toMatchObject({ data: 'stored', loading: false });
  await offline.asked[0]!.fail();
  expect(first.shown()).toMatchObject({ data: 'stored', error: { message: 'No network' }, fresh: false });
  await act(async () => void first.shown().refresh());
  await offline.asked[1]!.answer('fetched');
  expect(first.shown().fresh).toBe(true);
  // The write to the phone is put off until after interactions, so it needs time to pass.
  await pass(1000);
  expect(await readPersisted('ada:home')).toBe('fetched');
});

test('nothing of one user reaches the next', async () => {
  const { asked, fetcher } = backend();
  const { shown, rerender } = await screenWith({ fetcher, cacheKey: 'ada:home', persist: true });
  await asked[0]!.answer('of ada');
  await act(async () => void shown().refresh());
  // Ending the session raises the cache generation. The refresh still running carries the former
  // one, so its answer reaches neither memory nor the phone.
  await act(async () => sessionEnded());
  await asked[1]!.answer('late, of ada');
  await pass(1000);
  expect([readMemory('ada:home'), await readPersisted('ada:home')]).toEqual([null, null]);
  await rerender({ fetcher, cacheKey: 'ben:home', persist: true });
  expect(shown()).toMatchObject({ data: null, loading: true });
});

test('what the network has lost is loaded again while the screen is in front; a refusal is not', async () => {
  const { asked, fetcher } = backend();
  const { shown, rerender } = await screenWith({ fetcher });
  const lost = new TypeError('Failed to fetch');
  await asked[0]!.fail(lost);
  expect(shown().error).toBe(lost);
  await pass(4000);
  await asked[1]!.fail(lost);
  // Each time it waits longer.
  await pass(4000);
  // The pause has doubled to 8 s, so 4 s are not enough. Leaving the screen then drops the retry
  // altogether.
  expect(asked).toHaveLength(2);
  await rerender({ fetcher, focused: false });
  await pass(60_000);
  expect(asked).toHaveLength(2);
  await rerender({ fetcher, focused: true });
  await asked[2]!.fail({ message: 'You cannot do that here.', code: 'WT006' });
  // Longer than the 30 s that a pause can grow to, so a retry would have shown.
  await pass(60_000);
  expect(asked).toHaveLength(3);
});

test('refreshing a page brings what stands beside its own data', async () => {
  const [page, side] = [backend(), backend()];
  const { shown } = await screenWith({ fetcher: page.fetcher });
  await screenWith({ fetcher: side.fetcher, beside: true });
  await page.asked[0]!.answer('one');
  await side.asked[0]!.answer('one');
  await act(async () => void shown().pullToRefresh());
  // Two for the page, not three: it does not stand beside anything, so it does not hear its own
  // call.
  expect([page.asked.length, side.asked.length]).toEqual([2, 2]);
});

test('after a write, a result from after it is fetched again and again until it shows', async () => {
  const { asked, fetcher } = backend();
  const { shown } = await screenWith({ fetcher });
  const renewed = jest.fn();
  await act(async () => void shown().renewed().then(renewed));
  // This fetch began before `renewed` was called, so its result shows without ending the wait.
  await asked[0]!.answer('from before');
  // While somebody waits, a failure of any kind is tried again after 4 s.
  await asked[1]!.fail();
  expect(renewed).not.toHaveBeenCalled();
  await pass(4000);
  await asked[2]!.answer('from after');
  expect(shown().data).toBe('from after');
  expect(renewed).toHaveBeenCalledTimes(1);
});

describe('the cache', () => {
  test('a result is fresh for its time, unless something was written since its fetch began', () => {
    jest.setSystemTime(1000);
    writeMemory('k', 1);
    // Written at 1000, it is 29,999 ms old here and 30,000 on the next line, where it is due.
    expect(shouldRefetch('k', 30_000, { now: 30_999 })).toBe(false);
    expect(shouldRefetch('k', 30_000, { now: 31_000 })).toBe(true);
    expect(shouldRefetch('k', 30_000, { now: 1001, forced: true })).toBe(true);
    dataChanged();
    expect(shouldRefetch('k', 30_000, { now: 1001 })).toBe(true);
  });

  test('a clock that is put back makes nothing fresh', () => {
    jest.setSystemTime(50 * 60_000);
    writeMemory('k', 1);
    expect(shouldRefetch('k', 30_000, { now: 1000 })).toBe(true);
    jest.setSystemTime(1000);
    dataChanged();
    // By the clock its age is 0; only the counted order tells that the write came later.
    expect(shouldRefetch('k', 30_000, { now: 50 * 60_000 })).toBe(true);
  });

  test('of fifty results the least used one goes first', () => {
    for (let index = 0; index < 50; index += 1) writeMemory(`k${index}`, index);
    // Reading moves `k0` to the end, so the 51st entry pushes out `k1`.
    readMemory('k0');
    writeMemory('k50', 50);
    expect([readMemory('k0')?.data, readMemory('k1')]).toEqual([0, null]);
  });

  test('what an earlier build of the app has kept counts only where it is asked for', async () => {
    await writePersisted('k', 'rows');
    // Stays in force for the tests below, which write and read under the same build.
    Object.assign(appBuild, { appBuild: 'updated' });
    expect([await readPersisted('k'), await readPersisted('k', { anyBuild: true })]).toEqual([null, 'rows']);
  });

  test('on a full phone it makes room for what must not be lost', async () => {
    for (const key of ['home', 'session:ada', 'group:ada:snow']) await writePersisted(key, 'kept');
    // Only the first call fails; the second comes after `home` has been removed to make room.
    const write = jest.fn().mockRejectedValueOnce(new Error('QuotaExceededError'));
    await withRoom(write);
    expect(write).toHaveBeenCalledTimes(2);
    const left = ['home', 'session:ada', 'group:ada:snow'].map((key) => readPersisted(key));
    expect(await Promise.all(left)).toEqual([null, 'kept', 'kept']);
  });

  test('maps survive storing; of what is too long only the newest rows are stored', async () => {
    // The marker stands beside another field here, so it must come back as plain data: only an
    // object with the marker alone is read as a map.
    const value = { list: [new Map([['ada', { cents: 5 }]])], '@@hovi:map': [1] };
    expect(deserialise(serialise(value))).toEqual(value);
    expect(deserialise('{')).toBeNull();
    // The two quotes of JSON bring this to exactly the limit. The next is one over and has no list
    // to shorten, so it is not stored and the x text stays.
    await writePersisted('k', 'x'.repeat(MAX_PERSIST_CHARS - 2));
    await writePersisted('k', 'y'.repeat(MAX_PERSIST_CHARS - 1));
    expect(await readPersisted('k')).toMatch(/^x+$/);
    // As JSON about 300,900 units. The cut keeps 0.9 × 300 × 200,000 / 300,900, rounded down to
    // 179 rows, which fits at the second try.
    const rows = Array.from({ length: 300 }, (_, index) => `${index} `.padEnd(1000, '.'));
    await writePersisted('trip', { rows, name: 'Snow' }, 'rows');
    const trip = (await readPersisted('trip')) as { rows: string[]; name: string };
    expect(trip).toEqual({ rows: rows.slice(0, trip.rows.length), name: 'Snow' });
    expect(trip.rows.length).toBeGreaterThan(150);
  });
});
