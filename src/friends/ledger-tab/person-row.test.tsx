import { render, screen } from '@testing-library/react-native';
import { PersonRow } from './person-row';

const friend = {
  id: 'row',
  owner_id: 'me',
  name: 'Sam Lee',
  note: null,
  avatar_path: null,
  linked_user_id: null,
  linked_friend_id: null,
  unlinked_user_id: null,
  unlinked_at: null,
  muted_at: null,
  created_at: '2026-03-01T00:00:00Z',
};

test.each([
  [650, 'owes you $6.50'],
  [-1200, 'you owe $12.00'],
  [0, 'Settled'],
])('%d cents with a friend are heard as "%s"', async (cents, text) => {
  await render(<PersonRow person={{ friend, cents, lastAt: '' }} username="sam" photo={null} first />);
  expect(screen.getByRole('button', { name: 'Sam Lee' })).toHaveAccessibilityValue({ text });
});
