import { act, renderHook } from '@testing-library/react-native';
import { useFocusEffect } from 'expo-router';
import { useEffect } from 'react';
import { fetchGroup } from './groups';
import { useGroup } from './use-group';

jest.mock('./groups', () => ({ fetchGroup: jest.fn() }));
jest.mock('./members', () => ({ fetchGroupMembers: async () => [], activeMembers: () => [] }));
jest.mock('@/core/session/session-provider', () => ({ useSession: () => ({ house: null, members: [] }) }));

beforeEach(() => jest.useFakeTimers());
afterEach(() => jest.useRealTimers());

test('after a lost answer a slow network is given the time for the next', async () => {
  jest.mocked(useFocusEffect).mockImplementation(useEffect);
  const group = { id: 'snow', type: 'trip' } as NonNullable<Awaited<ReturnType<typeof fetchGroup>>>;
  jest
    .mocked(fetchGroup)
    .mockRejectedValueOnce(new TypeError('Failed to fetch'))
    .mockImplementation(() => new Promise((resolve) => setTimeout(() => resolve(group), 9000)));
  const { result } = await renderHook(() => useGroup('snow'));
  expect(result.current.phase).toBe('offline');
  for (let second = 0; second < 20; second += 1) await act(async () => jest.advanceTimersByTime(1000));
  expect(result.current).toMatchObject({ phase: 'ready', group });
});
