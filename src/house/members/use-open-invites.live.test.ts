/*
 * Checks that a failed cancel drops an invitation from the list only when it turns out to be
 * answered. The same invite is cancelled twice: first with the network down, then after the
 * invited person has accepted.
 */
import { act, renderHook, waitFor } from '@testing-library/react-native';
import { atHome } from '@/core/testing';
import { ask } from '../../../local/household';
import { newPerson } from '../../../local/testing';
import { useOpenInvites } from './use-open-invites';

test('an invitation shows as waiting until it is known to be answered', async () => {
  const { id, ada } = await atHome();
  const cleo = await newPerson('Cleo');
  await ask(ada, 'invite_user_to_group', { p_group: id, p_user: cleo.id });
  const { result } = await renderHook(() => useOpenInvites(id));
  await waitFor(() => expect(result.current.invites).toHaveLength(1));
  const [invite] = result.current.invites;
  // Each request now fails, the reload after the failed cancel included, so the list must keep
  // what it had loaded.
  const network = jest.spyOn(globalThis, 'fetch').mockRejectedValue(new TypeError('Failed to fetch'));
  await act(() => result.current.cancel(invite!));
  expect(result.current.problem?.message).toMatch(/Check your connection/);
  expect(result.current.invites).toEqual([invite]);
  // Restored here so that the second cancel gets a real answer.
  network.mockRestore();

  await ask(cleo, 'accept_house_invite', { p_invite: invite!.id });
  await act(() => result.current.cancel(invite!));
  expect(result.current.problem?.message).toBe('That invite has already been answered.');
  expect(result.current.invites).toEqual([]);
});
