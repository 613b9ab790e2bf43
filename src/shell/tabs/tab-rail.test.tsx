/*
 * Covers the end of a swipe from two sides: when the rail navigates to a page that has arrived,
 * and which places the band's position takes on the way. The first test drives the rail with a
 * mocked swipe module, the second runs the real follower on plain animated values.
 */
import { act, render, renderHook } from '@testing-library/react-native';
import { Animated } from 'react-native';
import type { SharedValue } from 'react-native-reanimated';
import { useArrival } from './swipe-position';
import { HoviTopRail } from './tab-rail';

jest.mock('./swipe-position', () => ({ useFollowSwipe: () => {}, useArrival: jest.fn() }));

const routes = ['home', 'activity', 'friends', 'inbox'].map((name) => ({ key: name, name }));
const navigation = { emit: () => ({ defaultPrevented: false }), navigate: jest.fn() };

test('a swiped page opens once it stands, and those that a journey to another passes do not', async () => {
  const settling = { current: false };
  const railAt = (index: number) => (
    <HoviTopRail
      state={{ index, routes }}
      descriptors={{}}
      navigation={navigation}
      position={new Animated.Value(index).interpolate({ inputRange: [0, 1], outputRange: [0, 1] })}
      badges={{}}
      settling={settling}
    />
  );
  // The callback of the latest render is the one to call, because it closes over the current
  // index; an earlier one would compare the page with an old index.
  const arriveAt = (page: number) => act(async () => jest.mocked(useArrival).mock.lastCall![1](page));
  const { rerender } = await render(railAt(0));

  settling.current = true;
  await arriveAt(1);
  expect(navigation.navigate).toHaveBeenCalledWith('activity', undefined);
  await rerender(railAt(1));

  // A phone's pager calls the end of every journey the end of a swipe.
  settling.current = true;
  navigation.navigate.mockClear();
  // The new index makes the rail's effect clear `settling`, so the arrival at 2 is ignored.
  await rerender(railAt(3));
  await arriveAt(2);
  expect(navigation.navigate).not.toHaveBeenCalled();
});

test('a phone’s pager seems nowhere but where it is, though it tells of page and offset one after the other', async () => {
  const { useFollowSwipe } = jest.requireActual<typeof import('./swipe-position')>('./swipe-position');
  const [page, offset] = [new Animated.Value(2), new Animated.Value(0)];
  const seen: number[] = [];
  const band = {
    set value(place: number) {
      seen.push(place);
    },
  } as SharedValue<number>;
  await renderHook(() => useFollowSwipe(Animated.add(page, offset), band, 2, 'keys'));
  // In the last step the page becomes 3 while the offset is still 0.99; writing at that moment
  // would show 3.99.
  for (const [at, part] of [
    [2, 0.5],
    [2, 0.99],
    [3, 0],
  ] as const) {
    page.setValue(at);
    offset.setValue(part);
  }
  // Earlier entries are the starting place, written when the effects first run.
  expect(seen.slice(-3)).toEqual([2.5, 2.99, 3]);
});
