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

const SNOW = '00000000-0000-4000-8000-000000000001';

test('after a lost answer a slow network is given the time for the next', async () => {
  jest.mocked(useFocusEffect).mockImplementation(useEffect);
  const group = { id: SNOW, type: 'trip' } as NonNullable<Awaited<ReturnType<typeof fetchGroup>>>;
  jest
    .mocked(fetchGroup)
    .mockRejectedValueOnce(new TypeError('Failed to fetch'))
    .mockImplementation(() => new Promise((resolve) => setTimeout(() => resolve(group), 9000)));
  const { result } = await renderHook(() => useGroup(SNOW));
  expect(result.current.phase).toBe('offline');
  for (let second = 0; second < 20; second += 1) await act(async () => jest.advanceTimersByTime(1000));
  expect(result.current).toMatchObject({ phase: 'ready', group });
});

test('a link that names no group at all leads to nothing, and no new try would change that', async () => {
  const { result } = await renderHook(() => useGroup('x'));
  await act(async () => {});
  expect(result.current.phase).toBe('notFound');
  expect(fetchGroup).not.toHaveBeenCalledWith('x');
});
