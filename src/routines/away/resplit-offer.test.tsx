import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { Text } from 'react-native';
import { WordedError } from '@/core/problems';
import { applyResplits, findResplits } from './resplit-data';
import { type ResplitOffer, useResplitOffer } from './use-resplit-offer';

jest.mock('./resplit-data', () => ({ applyResplits: jest.fn(), findResplits: jest.fn() }));

const change = { before: null, after: { user_id: 'ben', away_start: '2026-03-01', away_end: null } };
const onClosed = jest.fn();
let offer: ResplitOffer['offer'];

function Page() {
  const resplit = useResplitOffer({
    houseId: 'house',
    currency: 'AUD',
    viewerId: 'ada',
    members: [{ user_id: 'ben', short_name: 'Ben' }] as never,
    today: '2026-03-04',
    onClosed,
  });
  offer = resplit.offer;
  return resplit.sheet ?? <Text>Nothing to offer</Text>;
}

const press = (name: string) => fireEvent.press(screen.getByRole('button', { name }));

test('bills are split anew once, or stay when that fails, and whatever waits for the sheet goes on', async () => {
  await render(<Page />);
  jest.mocked(findResplits).mockResolvedValueOnce([]);
  await act(async () => expect(await offer(change, 'ben')).toBe(false));
  expect(screen.getByText('Nothing to offer')).toBeVisible();

  const plan = (expenseId: string, shares: object) => ({
    expenseId,
    description: expenseId,
    new: {},
    old: {},
    changed: true,
    ...shares,
  });
  const [power, ...others] = [
    plan('Power', { old: { ada: 500, ben: 500 }, new: { ada: 1000 } }),
    // What stays is not what the bill is listed for.
    plan('Water', { old: { ada: 300, ben: 700 }, new: { ada: 300, cleo: 700 } }),
    plan('Gas', { old: { cleo: 700 }, new: { dan: 700 } }),
  ] as const;
  jest.mocked(findResplits).mockResolvedValueOnce([power, ...others]);
  const then = jest.fn();
  await act(async () => expect(await offer(change, 'ben', then)).toBe(true));
  expect(screen.getByText('This changes 3 bills (Power, Water, Gas).')).toBeVisible();
  expect(screen.getByText('$5.00  →  $10.00')).toBeVisible();
  expect(screen.getByText('Ben’s share')).toBeVisible();
  expect(screen.getByText('$7.00  →  $0.00')).toBeVisible();
  expect(screen.getAllByText(/share$/)).toHaveLength(2);

  const gone = 'One of these bills has been deleted.';
  jest.mocked(applyResplits).mockRejectedValueOnce(new WordedError(gone, { code: 'WE004', message: gone }));
  jest.mocked(findResplits).mockResolvedValueOnce([...others]);
  await press('Update');
  expect(screen.getByRole('alert')).toHaveTextContent(gone);
  expect(screen.getByText('This changes 2 bills (Water, Gas).')).toBeVisible();
  expect(then).not.toHaveBeenCalled();

  let finish = () => {};
  jest.mocked(applyResplits).mockReturnValueOnce(
    new Promise((resolve) => {
      finish = resolve;
    }),
  );
  await press('Update');
  await press('Update');
  await act(async () => finish());
  expect(jest.mocked(applyResplits).mock.calls).toEqual([
    [['Power', 'Water', 'Gas'], 'ben'],
    [['Water', 'Gas'], 'ben'],
  ]);
  expect([then.mock.calls.length, onClosed.mock.calls.length]).toEqual([1, 1]);
});
