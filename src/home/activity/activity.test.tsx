import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { router } from 'expo-router';
import { BackHandler } from 'react-native';
import { dataChanged } from '@/core/data/data-changed';
import { clearFocusCache } from '@/core/data/focus-cache';
import { deleteExpenses } from '@/core/expenses/delete-expenses';
import * as openPeriod from '@/core/expenses/open-period';
import { fetchLatestSettlement } from '@/core/expenses/settled-expenses';
import type { ExpenseRecord } from '@/core/records';
import { useSession } from '@/core/session/session-provider';
import { clearFilters, getFilterPool, resetFilterAndSort, setExpenseSort } from '@/money/expense-view';
import { useConfirm } from '@/shell/confirm';
import { undoStore } from '@/ui/toasts';
import { Activity } from './activity';

jest.mock('@/core/session/session-provider', () => ({ useSession: jest.fn() }));
jest.mock('@/core/backend/client', () => ({
  supabase: { auth: { onAuthStateChange: jest.fn() } },
}));
jest.mock('@/core/expenses/open-period');
jest.mock('@/core/expenses/settled-expenses');
jest.mock('@/core/expenses/delete-expenses');
const mockQueue = { failed: [], pending: [] as object[] };
jest.mock('@/core/expenses/use-offline-queue', () => ({ useOfflineQueue: () => mockQueue }));
jest.mock('@/shell/confirm', () => ({ useConfirm: jest.fn() }));
jest.mock('expo-router/js-top-tabs', () => {
  const { Animated } = require('react-native');
  return { useTabAnimation: () => ({ position: new Animated.Value(0) }) };
});

const { fetchOpenPeriodFirst, fetchOpenExpensesAfter } = jest.mocked(openPeriod);

const expense = (name: string, fields: Partial<ExpenseRecord> = {}): ExpenseRecord => ({
  id: name,
  house_id: 'house',
  paid_by: 'ada',
  created_by: 'ada',
  description: name,
  amount: 10,
  expense_date: '2026-01-05',
  category: 'groceries',
  split_mode: 'equal',
  settlement_id: null,
  created_at: '2026-01-05T10:00:00Z',
  expense_splits: [],
  ...fields,
});

const member = (id: string) => ({
  user_id: id,
  role: 'member',
  left_at: null,
  short_name: id,
  full_name: id,
  profile: { name: id, is_placeholder: false, merged_into: null },
});

/** What the backend holds of the open period. */
let stored: ExpenseRecord[] = [];
const lost = () => Promise.reject(new Error('Network request failed'));
const pass = (ms: number) => act(async () => jest.advanceTimersByTime(ms));
const press = (name: string | RegExp) => fireEvent.press(screen.getByRole('button', { name }));
const search = (text: string) => fireEvent.changeText(screen.getByLabelText('Search expenses'), text);

beforeEach(async () => {
  await clearFocusCache();
  jest.useFakeTimers();
  resetFilterAndSort();
  const members = [member('ada'), member('ben')];
  jest.mocked(useSession).mockReturnValue({
    house: { id: 'house', currency: 'AUD', settings: {} },
    session: { user: { id: 'ada' } },
    members,
  } as never);
  jest.mocked(fetchLatestSettlement).mockResolvedValue(null);
  fetchOpenPeriodFirst.mockImplementation(async (_, size = 2) => ({
    expenses: stored.slice(0, size),
    total: 30,
    count: stored.length,
    since: null,
  }));
  fetchOpenExpensesAfter
    .mockReset()
    .mockImplementation(async (_, last, size = 100) =>
      stored.slice(stored.findIndex(({ id }) => id === last?.id) + 1).slice(0, size),
    );
  // Small pages, as the mocked module gives no size of its own.
  Object.assign(openPeriod, { OPEN_PAGE: 2 });
});
afterEach(() => {
  clearFilters();
  jest.useRealTimers();
});

test('what was logged without a network stands above the rest, and the house is not said to have nothing', async () => {
  stored = [];
  const payload = { description: 'Soap', payerId: 'ada', amountCents: 4200, expenseDate: '2026-01-05' };
  mockQueue.pending = [{ id: 'soap', payload }];
  const { unmount } = await render(<Activity />);
  expect(screen.getByLabelText(/^Soap.* Not sent yet/)).toBeVisible();
  expect(screen.queryByText('Nothing logged yet')).toBeNull();
  mockQueue.pending = [];
  await unmount();
});

test('what the backend refuses to tell is not put down to the connection', async () => {
  fetchOpenPeriodFirst.mockRejectedValue({ code: '42501', message: 'permission denied' });
  await render(<Activity />);
  expect(screen.getByText(/^Hovi couldn’t load this/)).toBeVisible();
});

test('searching reads the whole period first, and says so when that fails', async () => {
  stored = ['Milk', 'Bread', 'Taxi', 'Eggs'].map((name) => expense(name));
  await render(<Activity />);
  expect(screen.getByText('All time · 4 expenses')).toBeVisible();
  expect(screen.queryByRole('button', { name: /^Taxi/ })).toBeNull();

  fetchOpenExpensesAfter.mockImplementationOnce(lost);
  await search('taxi');
  await pass(150);
  expect(screen.queryByText('No matches')).toBeNull();
  expect(screen.getByText(/Couldn't reach Hovi/)).toBeVisible();
  await press('Retry');
  expect(screen.getByRole('button', { name: /^Taxi/ })).toBeVisible();
  expect(screen.queryByText(/Couldn't reach Hovi/)).toBeNull();
  expect(getFilterPool()).toMatchObject({ all: { length: 4 }, searched: { length: 1 } });
  await search('boat');
  expect(screen.getByText('No matches')).toBeVisible();

  // A reload brings back as much as was there.
  await act(async () => dataChanged());
  await pass(50);
  expect(fetchOpenPeriodFirst).toHaveBeenLastCalledWith('house', 4);
});

test('further pages come at the end of the list, unless another order has brought everything', async () => {
  stored = ['Milk', 'Bread', 'Taxi', 'Eggs', 'Rent'].map((name) => expense(name));
  await render(<Activity />);
  const list = screen.getByRole('button', { name: /^Milk/ });
  await fireEvent(list, 'endReached');
  expect(screen.getByRole('button', { name: /^Eggs/ })).toBeVisible();
  expect(screen.queryByRole('button', { name: /^Rent/ })).toBeNull();
  await act(async () => setExpenseSort('highest'));
  await fireEvent(list, 'endReached');
  expect(fetchOpenExpensesAfter).toHaveBeenCalledTimes(1);
  await pass(150);
  expect(screen.getByRole('button', { name: /^Rent/ })).toBeVisible();
});

test('the latest settle-up folds out under the open period', async () => {
  stored = [];
  const settled = expense('Rent', { settlement_id: 's', amount: 1200 });
  jest.mocked(fetchLatestSettlement).mockResolvedValue({
    settlement: { id: 's', status: 'closed', start_date: '2025-12-01', end_date: '2025-12-31' },
    expenses: [settled],
  });
  await render(<Activity />);
  expect(screen.getByText('All settled up')).toBeVisible();
  expect(screen.queryByRole('button', { name: /^Rent/ })).toBeNull();
  await press('1 – 31 DEC · SETTLED · 1 EXPENSE · $1,200.00');
  await press(/^Rent/);
  expect(router.push).toHaveBeenLastCalledWith('/expense-view/Rent');
});

test('with nothing loaded the page claims nothing', async () => {
  fetchOpenPeriodFirst.mockImplementationOnce(lost);
  await render(<Activity />);
  expect(screen.getByText(/Couldn't reach Hovi/)).toBeVisible();
  for (const claim of ['Nothing logged yet', 'All settled up', 'Spent this period']) {
    expect(screen.queryByText(claim)).toBeNull();
  }
});

test('several expenses are deleted at once, but none of somebody else’s', async () => {
  stored = [expense('Milk'), expense('Bens', { paid_by: 'ben', created_by: 'ben' }), expense('Eggs')];
  Object.assign(openPeriod, { OPEN_PAGE: 50 });
  const confirm = jest.fn(async (_id, _context, options) => {
    await options.run();
    return true;
  });
  jest.mocked(useConfirm).mockReturnValue(confirm as never);
  await render(<Activity />);
  await fireEvent(screen.getByRole('button', { name: /^Bens/ }), 'longPress');
  expect(screen.getByText('Tap expenses to select them')).toBeVisible();
  expect(screen.getByText(/^Only expenses you added or paid for/)).toBeVisible();

  await fireEvent.press(screen.getByRole('checkbox', { name: /^Milk/ }));
  await press(/^Bens/);
  await search('eggs');
  await press('Select all');
  expect(screen.getByText('Deselect all')).toBeVisible();
  await press('Delete 2 expenses');
  expect(confirm.mock.calls[0]).toMatchObject(['expense.deleteMany', { count: 2, card: { more: 1 } }, {}]);
  expect(jest.mocked(deleteExpenses).mock.calls[0]?.[0].map(({ id }) => id)).toEqual(['Milk', 'Eggs']);
  expect(undoStore.current()?.message).toBe('2 expenses deleted');
  expect(screen.queryByText(/selected/)).toBeNull();
});

test('choosing ends when a housemate settles up meanwhile', async () => {
  stored = [expense('Milk')];
  await render(<Activity />);
  await press('Select');
  expect(screen.getByText('Tap expenses to select them')).toBeVisible();
  stored = [];
  dataChanged();
  await pass(100);
  expect(screen.queryByText('Tap expenses to select them')).toBeNull();
});

test('the way back leads out of choosing first', async () => {
  stored = [expense('Milk')];
  const listen = jest.spyOn(BackHandler, 'addEventListener');
  await render(<Activity />);
  await press('Select');
  const [, goBack] = listen.mock.lastCall!;
  await act(async () => expect(goBack()).toBe(true));
  expect(screen.queryByText('Tap expenses to select them')).toBeNull();
});
