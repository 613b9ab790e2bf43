import { fireEvent, render, screen } from '@testing-library/react-native';
import { checkInvitee, sendHouseInvites } from '@/core/invitations/group-invitations';
import { AddHousemates } from './add-housemates';

jest.mock('@/core/session/session-provider', () => ({
  useSession: () => ({ house: { id: 'house' }, refreshHouse: async () => {} }),
}));
jest.mock('@/core/invitations/group-invitations', () => ({
  checkInvitee: jest.fn(),
  sendHouseInvites: jest.fn(),
}));

const press = (name: string) => fireEvent.press(screen.getByRole('button', { name }));

test.each([
  ['Somebody new, invited by a try whose answer got lost,', false, 'Invite sent'],
  ['Somebody who was invited before', true, 'Invite renewed'],
])('%s reads so', async (_, alreadyInvited, outcome) => {
  const email = 'zoe@example.com';
  jest.mocked(checkInvitee).mockResolvedValue({ isSelf: false, inThisHouse: false, alreadyInvited });
  jest.mocked(sendHouseInvites).mockResolvedValue([{ email, name: '', sent: true, emailed: false }]);
  await render(<AddHousemates />);
  await fireEvent.changeText(screen.getByLabelText('Email address'), email);
  await press('Add to invite list');
  await press('Send invite');
  expect(await screen.findByText(new RegExp(outcome))).toBeTruthy();
});
