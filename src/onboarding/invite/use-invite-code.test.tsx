import { act, renderHook, waitFor } from '@testing-library/react-native';
import { useState } from 'react';
import { fetchGroup } from '@/core/groups/groups';
import { rotateInviteCode } from '@/core/invitations/joining';
import type { GroupRecord } from '@/core/records';
import { useSession } from '@/core/session/session-provider';
import { showProblem } from '@/shell/alerts';
import { useInviteCode } from './use-invite-code';

jest.mock('@/core/backend/client', () => ({ supabase: {} }));
jest.mock('@/core/session/session-provider', () => ({ useSession: jest.fn() }));
jest.mock('@/core/groups/groups');
jest.mock('@/core/invitations/joining');
jest.mock('@/shell/alerts', () => ({ showProblem: jest.fn() }));

const HOUR = 3_600_000;
const house = (invite_code: string, hours: number) =>
  ({
    id: 'home',
    invite_code,
    invite_code_expires_at: new Date(Date.now() + hours * HOUR).toISOString(),
  }) as GroupRecord;

/** The sheet over a house that the session knows; refreshing brings what the backend holds. */
async function open(known: GroupRecord, stored: () => GroupRecord) {
  jest.mocked(fetchGroup).mockImplementation(async () => stored());
  const { result } = await renderHook(() => {
    const [shown, setShown] = useState(known);
    jest.mocked(useSession).mockReturnValue({ refreshHouse: async () => setShown(stored()) } as never);
    return useInviteCode(shown);
  });
  await waitFor(() => expect(result.current.busy).toBe(false));
  return { result };
}

beforeEach(() => jest.clearAllMocks());

test('an expired code is renewed, unless somebody has renewed it already', async () => {
  let stored = house('OLD', -1);
  jest.mocked(rotateInviteCode).mockImplementation(async () => {
    stored = house('NEW', 24);
  });
  const { result } = await open(stored, () => stored);
  expect(rotateInviteCode).toHaveBeenCalledTimes(1);
  expect(result.current).toMatchObject({ expired: false, busy: false });

  const { result: second } = await open(house('OLD', -1), () => house('SHARED', 20));
  expect(rotateInviteCode).toHaveBeenCalledTimes(1);
  expect(second.current).toMatchObject({ expired: false, busy: false });
  expect(showProblem).not.toHaveBeenCalled();
});

test('a dead code that stays on screen is told', async () => {
  jest.mocked(rotateInviteCode).mockResolvedValue();
  const old = house('OLD', 5);
  const { result } = await open(old, () => old);
  await act(() => result.current.renew());
  await waitFor(() => expect(showProblem).toHaveBeenCalled());
  expect(jest.mocked(showProblem).mock.lastCall?.[0].title).toBe('Couldn’t show the new code');
});
