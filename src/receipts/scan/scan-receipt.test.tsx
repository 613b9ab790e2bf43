/*
 * Runs the scan route from choosing a photo to its outcome, with the backend, session, camera,
 * picker and reader replaced by mocks. The hand-off store is the real one, so a test can look up
 * what the form would find. Each test holds back the reader's answer to check or do something
 * while the read is under way.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { router } from 'expo-router';
import { track } from '@/core/statistics/usage-statistics';
import { openPhoto } from '@/platform/photo-picker';
import { readPhoto } from '../reading/read-photo';
import type { PhotoReadResult } from '../records';
import { scanHandoff } from './handoff';
import { ScanReceiptRoute } from './scan-receipt';

jest.mock('@/core/backend/client', () => ({ supabase: {} }));
// Only useGroup is replaced; the module's other exports stay real.
jest.mock('@/core/groups/use-group', () => ({
  ...jest.requireActual('@/core/groups/use-group'),
  useGroup: () => ({ group: { id: 'trip' }, isTrip: true }),
}));
jest.mock('@/core/session/session-provider', () => ({ useSession: () => ({ house: { id: 'house' } }) }));
jest.mock('@/core/statistics/usage-statistics', () => ({ track: jest.fn() }));
// Access is not granted, so the page with the button "Choose from photos" is shown, which the
// tests press.
jest.mock('@/platform/photo-camera', () => ({
  useCameraPermissions: () => [{ granted: false, canAskAgain: true }, async () => {}],
}));
jest.mock('@/platform/photo-picker', () => ({ askForPhotos: async () => true, openPhoto: jest.fn() }));
jest.mock('../reading/read-photo', () => ({ readPhoto: jest.fn() }));

const press = (name: string) => fireEvent.press(screen.getByRole('button', { name }));

/** Chooses a photo, whose read ends when the answer is given. */
async function choose() {
  // The promise below puts its own resolve here as soon as it is made, so the empty function never
  // gets to answer.
  let answer: (result: PhotoReadResult) => void = () => {};
  jest.mocked(readPhoto).mockReturnValueOnce(new Promise((resolve) => (answer = resolve)));
  jest.mocked(openPhoto).mockResolvedValueOnce({ uri: 'file:///a.jpg', base64: 'photo' });
  await render(<ScanReceiptRoute />);
  await press('Choose from photos');
  // Answering inside act lets the updates that follow the read finish before the test goes on.
  return (result: PhotoReadResult) => act(async () => answer(result));
}

// The tests look at the first call and at calls that must not happen, so calls from an earlier
// test would mislead them.
beforeEach(() => {
  jest.mocked(router.replace).mockClear();
  jest.mocked(track).mockClear();
});

test('a photo that cannot be read goes on to the form all the same', async () => {
  const answer = await choose();
  // Throws if the text is missing, and so checks that the reading sheet stands before the answer
  // comes.
  screen.getByText('Reading receipt…');
  await answer({ kind: 'too-many' });
  expect(track).toHaveBeenCalledWith('receipt_scanned', { result: 'limit', context: 'trip' });
  const address = String(jest.mocked(router.replace).mock.calls[0]?.[0]);
  // With no match the empty list leaves key and group undefined, and the next check fails with a
  // clear message.
  const [, key, group] = /^\/add-expense\?scan=([^&]+)&group=(.+)$/.exec(address) ?? [];
  expect(group).toBe('trip');
  expect(scanHandoff(key)).toMatchObject({ photo: { uri: 'file:///a.jpg' }, failure: 'limited', fill: null });
});

test('closing ends the scan', async () => {
  const answer = await choose();
  await press('Close scan');
  // The answer arrives after the scan was closed: it must neither be counted nor open the form.
  await answer({ kind: 'nothing' });
  expect(track).not.toHaveBeenCalled();
  // Looks for the form's address alone, as closing may itself lead to another page.
  expect(router.replace).not.toHaveBeenCalledWith(expect.stringContaining('add-expense'));
});
