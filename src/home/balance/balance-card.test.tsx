import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { BalanceCard } from './balance-card';
import { type BalanceInput, balanceViews } from './balance-views';

const trip = (id: string, cents: number) => ({
  id,
  name: `Trip ${id}`,
  currency: 'AUD',
  cents,
  spentCents: 0,
  day: { elapsed: 1, total: null },
});
const viewsOf = (...trips: BalanceInput['trips']) =>
  balanceViews({ house: null, friends: null, friendCount: null, trips });

const onChange = jest.fn();
const onOpen = jest.fn();
const card = (props: Partial<Parameters<typeof BalanceCard>[0]>) => (
  <BalanceCard
    views={viewsOf(trip('a', 500), trip('b', -800), trip('c', 0))}
    initialKey={null}
    booting={false}
    onChange={onChange}
    onOpen={onOpen}
    {...props}
  />
);
const press = (name: string) => fireEvent.press(screen.getByRole('button', { name }));
const pass = (ms: number) => act(async () => jest.advanceTimersByTime(ms));

beforeEach(() => {
  onChange.mockClear();
  jest.useFakeTimers();
});
afterEach(() => jest.useRealTimers());

test('each tap on the name moves on, and the card follows to the last one', async () => {
  await render(card({ initialKey: 'trip:a' }));
  expect(screen.getByLabelText('+$5.00')).toBeVisible();
  await press('Trip a. Switch balance view');
  await press('Trip a. Switch balance view');
  expect(onChange.mock.calls).toEqual([['trip:b'], ['trip:c']]);
  await pass(2000);
  expect(screen.getByLabelText('$0.00')).toBeVisible();
  await press('Trip c balance. Opens Trip c');
  expect(onOpen).toHaveBeenCalledWith({ href: '/trip/c', section: false });
});

test('the card keeps its balance through a reload, and begins anew when that is gone', async () => {
  await render(card({ booting: true, initialKey: 'trip:b' }));
  expect(screen.queryByRole('button')).toBeNull();
  await screen.rerender(card({ initialKey: 'trip:b' }));
  expect(screen.getByLabelText('−$8.00')).toBeVisible();
  await screen.rerender(card({ initialKey: 'trip:a' }));
  expect(screen.getByRole('button', { name: 'Trip b balance. Opens Trip b' })).toBeVisible();
  await screen.rerender(card({ views: viewsOf(trip('a', 500)) }));
  expect(screen.getByLabelText('+$5.00')).toBeVisible();
  expect(screen.queryByRole('button', { name: /Switch/ })).toBeNull();
  expect(onChange).not.toHaveBeenCalled();
});
