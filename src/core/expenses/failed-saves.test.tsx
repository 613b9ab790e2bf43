import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { router } from 'expo-router';
import { FailedSaves } from './failed-saves';
import type { QueueItem } from './queue-items';

jest.mock('@/core/groups/use-group', () => ({
  useGroup: (id: string) =>
    id === 'trip'
      ? { group: { name: 'Rome', currency: 'EUR' }, phase: 'ready' }
      : { group: null, phase: 'offline' },
}));

const item = (id: string, description: string, lastError: string | null = null, payload = {}) =>
  ({ id, groupId: id, payload: { description, amountCents: 1250, ...payload }, lastError }) as QueueItem;

test('failed expenses are sent again or given up, one at a time', async () => {
  let finish = () => {};
  const retry = jest.fn(
    () =>
      new Promise<void>((_, reject) => {
        finish = () => reject(new Error('No network'));
      }),
  );
  const discard = jest.fn(async () => {});
  await render(
    <FailedSaves
      failed={[
        item('trip', ' Taxi ', 'Somebody in it has just left.'),
        // Of a trip that the user has been taken off.
        item('other', '  ', null, { currency: 'AUD', groupName: 'Surf' }),
        // Sent again, these dollars would be stored as euros.
        { ...item('trip', 'Tram', 'The currency has changed since.', { currency: 'AUD' }), id: 'tram' },
      ]}
      onRetry={retry}
      onDiscard={discard}
    />,
  );
  expect(screen.getByText('Taxi · €12.50 · Rome')).toBeOnTheScreen();
  expect(screen.getByText('Somebody in it has just left.')).toBeOnTheScreen();
  expect(screen.getByText('Expense · $12.50 · Surf')).toBeOnTheScreen();
  expect(screen.getByText('Tram · $12.50 · Rome')).toBeOnTheScreen();
  const buttons = ['Edit', 'Discard', 'Retry'].map((name) => screen.getAllByRole('button', { name }).length);
  expect(buttons).toEqual([2, 3, 2]);

  const press = async (name: string, index: number) => {
    await fireEvent.press(screen.getAllByRole('button', { name })[index]!);
  };
  await press('Edit', 0);
  const params = { group: 'trip', refused: 'trip' };
  expect(router.push).toHaveBeenCalledWith({ pathname: '/add-expense', params });
  await press('Retry', 0);
  await press('Discard', 1);
  expect(discard).not.toHaveBeenCalled();
  await act(async () => finish());
  await press('Discard', 1);
  expect([retry.mock.calls, discard.mock.calls]).toEqual([[['trip']], [['other']]]);
});
