/*
 * Renders the whole feedback screen and works it as a user would, by labels and roles. The
 * session, the image functions and the calls to the service are mocked, while the form, its hooks
 * and the list run for real. One test follows a report from refusal to receipt, the other a failed
 * and then repeated load of earlier requests.
 */
import { fireEvent, render, screen } from '@testing-library/react-native';
import { useFocusEffect } from 'expo-router';
import { useEffect } from 'react';
import * as client from '@/core/feedback-service/client';
import { useSession } from '@/core/session/session-provider';
import { encodeJpeg, pickImage } from '@/platform/images';
import { SendFeedback } from './send-feedback';

jest.mock('@/core/session/session-provider', () => ({ useSession: jest.fn() }));
jest.mock('@/platform/images', () => ({ pickImage: jest.fn(), encodeJpeg: jest.fn() }));
// The actual module is spread in first, so RilvaError and DEFAULT_CONFIG stay real and only the
// listed functions are replaced.
jest.mock('@/core/feedback-service/client', () => ({
  ...jest.requireActual('@/core/feedback-service/client'),
  rilvaEnabled: jest.fn(() => true),
  fetchRilvaConfig: jest.fn(),
  sendFeedback: jest.fn(),
  fetchMyRequests: jest.fn(),
}));

const { fetchRilvaConfig, sendFeedback, fetchMyRequests, RilvaError } = jest.mocked(client);

const field = () => screen.getByLabelText('Your message');
const press = (name: string) => fireEvent.press(screen.getByRole('button', { name }));

beforeEach(() => {
  // This clears recorded calls but keeps implementations, so rilvaEnabled goes on returning true.
  jest.clearAllMocks();
  jest.mocked(useSession).mockReturnValue({
    session: { user: { id: 'ada', email: 'ada@example.com' } },
    profile: { name: 'Ada' },
  } as never);
  // Stands in for focus with a plain effect that runs again when the callback changes. It thus
  // depends on the callback being memoized, as the real hook does.
  jest.mocked(useFocusEffect).mockImplementation((effect) => useEffect(effect, [effect]));
  // With a limit of one image, a single screenshot is enough to make the add button disappear.
  fetchRilvaConfig.mockResolvedValue({ ...client.DEFAULT_CONFIG, screenshots: true, maxImages: 1 });
});

test('too few words are not sent; what the service refuses stays to be sent again', async () => {
  jest.mocked(pickImage).mockResolvedValue({ uri: 'file:///shot.png', width: 4000, height: 3000 });
  jest.mocked(encodeJpeg).mockResolvedValue('c2hvdA==');
  await render(<SendFeedback />);
  // Two letters between spaces: refused on the phone, before the service is called.
  await fireEvent.changeText(field(), ' ab ');
  await press('Send bug');
  expect(screen.getByText('Write a few words first.')).toBeTruthy();
  expect(sendFeedback).not.toHaveBeenCalled();
  await fireEvent.changeText(field(), 'The map is wrong');
  expect(screen.queryByText('Write a few words first.')).toBeNull();

  await press('Add a screenshot');
  expect(encodeJpeg).toHaveBeenCalledWith('file:///shot.png', { resize: { width: 1600 }, quality: 0.85 });
  expect(screen.queryByRole('button', { name: 'Add a screenshot' })).toBeNull();

  // Only the next call fails. The words and the image must survive it, because the second press
  // sends them without any new input.
  sendFeedback.mockRejectedValueOnce(new RilvaError('You’ve sent a lot this hour.'));
  await press('Send bug');
  expect(screen.getByText('You’ve sent a lot this hour.')).toBeTruthy();

  sendFeedback.mockResolvedValueOnce({ id: 'x', number: 7, status: 'new', updates_by_email: false });
  await press('Send bug');
  // objectContaining lets further fields pass. `notify` is expected to be true although the test
  // never touches the email switch.
  expect(sendFeedback).toHaveBeenLastCalledWith(
    expect.objectContaining({
      type: 'bug',
      message: 'The map is wrong',
      images: ['c2hvdA=='],
      notify: true,
      user: { id: 'ada', email: 'ada@example.com', name: 'Ada' },
    }),
  );
  expect(screen.getByText('#7 Received')).toBeTruthy();
});

test('earlier requests that can’t be loaded can be asked for again', async () => {
  // A plain Error leads to the general sentence, whereas the message of a RilvaError is shown word
  // for word, as in the test above.
  fetchMyRequests.mockRejectedValueOnce(new Error('?'));
  await render(<SendFeedback />);
  await fireEvent.press(screen.getByRole('tab', { name: 'My requests' }));
  expect(screen.getByText('Something went wrong. Try again in a moment.')).toBeTruthy();
  // The unknown type '?' is labelled "Feedback", and without created_at the age is left out of the
  // line.
  fetchMyRequests.mockResolvedValueOnce([
    { id: '1', number: 3, type: '?', status: 'wont_build', message: 'A pony', images: 2 },
  ]);
  await press('Try again');
  expect(screen.getByText('#3 · Feedback · 2 screenshots')).toBeTruthy();
  expect(screen.getByText('Won’t be built')).toBeTruthy();
});
