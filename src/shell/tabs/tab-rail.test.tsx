import { act, render } from '@testing-library/react-native';
import { Animated } from 'react-native';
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
  const arriveAt = (page: number) => act(async () => jest.mocked(useArrival).mock.lastCall![1](page));
  const { rerender } = await render(railAt(0));

  settling.current = true;
  await arriveAt(1);
  expect(navigation.navigate).toHaveBeenCalledWith('activity', undefined);
  await rerender(railAt(1));

  // A phone's pager calls the end of every journey the end of a swipe.
  settling.current = true;
  navigation.navigate.mockClear();
  await rerender(railAt(3));
  await arriveAt(2);
  expect(navigation.navigate).not.toHaveBeenCalled();
});
