import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { useFocusData } from '@/core/data/use-focus-data';
import { useSession } from '@/core/session/session-provider';
import { saveNotificationKind } from './notification-data';
import { NotificationSettings } from './notification-settings';

jest.mock('@/core/session/session-provider', () => ({ useSession: jest.fn() }));
jest.mock('@/core/backend/client', () => ({ supabase: {} }));
jest.mock('@/core/data/use-focus-data', () => ({ useFocusData: jest.fn() }));
jest.mock('./notification-data', () => ({ saveNotificationKind: jest.fn() }));
const save = jest.mocked(saveNotificationKind);

const membership = { id: 'membership', user_id: 'ada', notification_prefs: { nudges: false } };
const session = { session: { user: { id: 'ada' } }, profile: {}, refreshHouse: async () => {} };

const onTrips = (data: object | null) =>
  jest.mocked(useFocusData).mockReturnValue({ data, refresh: async () => {} } as never);

const control = (name: string) => screen.getByLabelText(name);
const turn = (name: string, on: boolean) => fireEvent(control(name), 'valueChange', on);

test('switches save one after another; one that fails goes back alone and can be tried again', async () => {
  onTrips(null);
  jest.mocked(useSession).mockReturnValue({ ...session, members: [membership] } as never);
  await render(<NotificationSettings />);
  expect(
    ['News and offers', 'Friend requests', 'Reminders', 'Comments'].map((name) => control(name).props.on),
  ).toEqual([false, true, false, true]);

  const answers: { resolve: () => void; reject: (error: Error) => void }[] = [];
  save.mockImplementation(() => new Promise((resolve, reject) => void answers.push({ resolve, reject })));
  await turn('Comments', false);
  await turn('House alerts', false);
  expect(save).toHaveBeenCalledTimes(1);
  expect([control('Comments').props.on, control('House alerts').props.on]).toEqual([false, false]);

  await act(async () => answers[0]!.reject(new Error('Network request failed')));
  expect([control('Comments').props.on, control('House alerts').props.on]).toEqual([true, false]);
  await act(async () => answers[1]!.resolve());
  await fireEvent.press(screen.getByRole('button', { name: 'Retry' }));
  expect(save.mock.calls).toEqual([
    ['membership', 'comments', false],
    ['membership', 'alerts', false],
    ['membership', 'comments', false],
  ]);
});

test('without a house there are the switches for trips, and without one only those of the account', async () => {
  onTrips(membership);
  jest.mocked(useSession).mockReturnValue({ ...session, members: [] } as never);
  await render(<NotificationSettings />);
  await turn('Comments', false);
  expect(save).toHaveBeenLastCalledWith('membership', 'comments', false);

  onTrips(null);
  await screen.rerender(<NotificationSettings />);
  expect(control('News and offers')).toBeVisible();
  expect(screen.queryByLabelText('Comments')).toBeNull();
  // The phone of this test lets no notification through.
  expect(screen.getByText('Turned off in Android')).toBeVisible();
});
