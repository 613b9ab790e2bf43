import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { router } from 'expo-router';
import { fetchProfileAddress } from '@/core/people/home-address';
import { checkUsername, setUsername, updateProfile } from '@/core/people/profiles';
import { fetchOwnSeatPhotos, removeMemberPhoto } from '@/core/photos/seat-photos';
import { useSession } from '@/core/session/session-provider';
import { ChangeEmail } from './email/change-email';
import { fetchOwnEmail, requestEmailChange, verifyEmailCode } from './email/email-data';
import { Profile } from './profile/profile';

jest.mock('@/core/session/session-provider', () => ({ useSession: jest.fn() }));
jest.mock('@/core/backend/client', () => ({ supabase: {} }));
jest.mock('@/onboarding', () => ({
  AddressSheet: () => null,
  ARRIVED_FROM: 1990,
  arrivedYearValid: () => true,
}));
jest.mock('@/core/people/home-address');
jest.mock('@/core/photos/seat-photos');
jest.mock('@/shell/confirm', () => ({ useConfirm: () => async () => true }));
jest.mock('@/core/people/profiles');
jest.mock('./email/email-data');

const session = { user: { id: 'ada', email: 'ada@example.com' } };
const profile = { id: 'ada', name: 'Ada', username: 'ada', username_chosen: true, arrived_year: null };
const lost = new Error('Network request failed');

const press = (name: string) => fireEvent.press(screen.getByRole('button', { name }));
const type = (label: string, text: string) => fireEvent.changeText(screen.getByLabelText(label), text);

beforeEach(() => {
  jest.useFakeTimers();
  jest.mocked(useSession).mockReturnValue({ session, profile, refreshHouse: async () => {} } as never);
  jest.mocked(fetchProfileAddress).mockResolvedValue(null);
});
afterEach(() => {
  jest.clearAllMocks();
  jest.useRealTimers();
});

test('what was saved before a failure is not sent again, and a username changes once', async () => {
  jest.mocked(checkUsername).mockResolvedValue('ok');
  jest.mocked(updateProfile).mockRejectedValueOnce(lost);
  await render(<Profile />);
  await type('Name', 'Ada Lee');
  await type('Username', '@Lovelace');
  await press('Save');
  expect(setUsername).not.toHaveBeenCalled();

  await act(async () => void (await jest.advanceTimersByTimeAsync(400)));
  await press('Save');
  expect(screen.getByText('Couldn’t save your profile. Check your connection and try again.')).toBeVisible();
  expect(router.back).not.toHaveBeenCalled();
  await type('Name', 'Ada L.');
  await press('Retry');
  expect(jest.mocked(setUsername).mock.calls).toEqual([['lovelace']]);
  expect(updateProfile).toHaveBeenLastCalledWith('ada', { name: 'Ada L.' });
  expect(router.back).toHaveBeenCalledTimes(1);
});

test('the face that a house gave to the user’s spot is shown and can be removed', async () => {
  jest.mocked(fetchOwnSeatPhotos).mockResolvedValue([{ groupId: 'home', url: 'https://hovi.test/face.jpg' }]);
  await render(<Profile />);
  await press('Change or remove your photo');
  await press('Remove photo');
  await act(async () => void (await jest.advanceTimersByTimeAsync(1000)));
  expect(removeMemberPhoto).toHaveBeenCalledWith('home', 'ada');
  expect(updateProfile).not.toHaveBeenCalled();
});

test('a good code is not asked for again when the answer to the change gets lost', async () => {
  await render(<ChangeEmail />);
  await type('Email', ' New@Example.com');
  await press('Send code');
  expect(requestEmailChange).toHaveBeenCalledWith('new@example.com');

  await type('Code', '123456');
  jest.mocked(fetchOwnEmail).mockRejectedValueOnce(lost).mockResolvedValueOnce('ada@example.com');
  await press('Confirm');
  expect(screen.getByText(/We couldn’t check that code/)).toBeVisible();
  expect(screen.getByLabelText('Code')).toHaveDisplayValue('123456');
  await press('Confirm');
  expect(screen.getByText(/One more/)).toBeVisible();

  jest.mocked(fetchOwnEmail).mockResolvedValueOnce('new@example.com');
  await type('Code', '654321');
  await press('Confirm');
  expect(jest.mocked(verifyEmailCode).mock.calls).toEqual([
    ['new@example.com', '123456'],
    ['ada@example.com', '654321'],
  ]);
  expect(router.back).toHaveBeenCalledTimes(1);
});
