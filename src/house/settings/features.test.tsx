/*
 * Renders the feature switches with session and backend calls mocked, and checks who may throw
 * them and what is written when two are thrown in quick succession. The house on screen keeps
 * offers off while the fetched records have it on, which shows which of the two a write builds on.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { fetchGroup, updateGroupSettings } from '@/core/groups/groups';
import { useActiveMembers, useSession } from '@/core/session/session-provider';
import { Features } from './features';

jest.mock('@/core/session/session-provider', () => ({ useSession: jest.fn(), useActiveMembers: jest.fn() }));
jest.mock('@/core/groups/groups', () => ({ fetchGroup: jest.fn(), updateGroupSettings: jest.fn() }));
jest.mock('@/core/groups/members', () => ({}));
jest.mock('@/core/groups/member-faces', () => ({}));

const show = (role: string) => {
  jest.mocked(useActiveMembers).mockReturnValue([{ user_id: 'ada', role }] as never);
  jest.mocked(useSession).mockReturnValue({
    house: { id: 'house', name: 'Home', features: { offers: false } },
    session: { user: { id: 'ada' } },
    refreshHouse: jest.fn(),
  } as never);
  return render(<Features />);
};

test('a switch undoes neither the one before it nor that of another admin', async () => {
  await show('admin');
  const stored = (features: object) => jest.mocked(fetchGroup).mockResolvedValueOnce({ features } as never);
  stored({ offers: true });
  // The second read already holds the first change, as it would once that had been written.
  stored({ offers: true, alerts: false });
  let saved = () => {};
  // Keeps the first write open until saved() is called, so the second switch is thrown while the
  // first is still under way.
  jest.mocked(updateGroupSettings).mockReturnValueOnce(
    new Promise((resolve) => {
      saved = resolve;
    }),
  );
  await fireEvent(screen.getByLabelText('House alerts'), 'valueChange', false);
  await fireEvent(screen.getByLabelText('Shopping list'), 'valueChange', false);
  // Still one write: the second change waits in the queue.
  expect(updateGroupSettings).toHaveBeenCalledTimes(1);
  await act(async () => saved());
  expect(updateGroupSettings).toHaveBeenLastCalledWith('house', {
    features: { offers: true, alerts: false, shopping: false },
  });
});

test('members see the switches and cannot throw them', async () => {
  await show('member');
  expect(screen.getByLabelText('Offers')).toBeDisabled();
  expect(screen.getByText('Only a house admin can change these.')).toBeVisible();
});
