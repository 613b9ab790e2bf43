/*
 * Exercises the whole expense page through its rendered text and buttons, with the session, the
 * data loaders, the confirm dialog and the receipt signing replaced by mocks. Ada is the viewer,
 * and the default expense is Ben's, so a test that needs an owner overrides paid_by or created_by.
 * The helper open sets the mocks and then renders; a test changes what fetchExpense returns
 * afterwards to play a change made elsewhere. One test renders the group hook alone.
 */
import { act, fireEvent, render, renderHook, screen, waitFor } from '@testing-library/react-native';
import { router, useLocalSearchParams } from 'expo-router';
import { dataChanged } from '@/core/data/data-changed';
import { resolveExpenseRequest } from '@/core/expenses/change-requests';
import * as addresses from '@/core/photos/receipt-addresses';
import { useSession } from '@/core/session/session-provider';
import { showHeadsUp } from '@/shell/alerts';
import { requestConfirm } from '@/shell/confirm';
import { undoStore } from '@/ui/toasts';
import * as data from './expense-data';
import { ExpenseView } from './expense-view';
import { useExpenseGroup } from './use-expense-group';

jest.mock('@/core/session/session-provider', () => ({ useSession: jest.fn() }));
// An empty object is enough because the loaders are mocked too; a query that slipped past them
// would fail at once instead of reaching a server.
jest.mock('@/core/backend/client', () => ({ supabase: {} }));
jest.mock('@/core/expenses/change-requests', () => ({ resolveExpenseRequest: jest.fn() }));
jest.mock('@/core/expenses/delete-expenses', () => ({ deleteExpense: jest.fn() }));
jest.mock('@/shell/alerts', () => ({ showHeadsUp: jest.fn(), showProblem: jest.fn() }));
// Both exports hand out the same mock function, so a question is recorded in one place whether it
// was asked through the hook or by the direct call.
jest.mock('@/shell/confirm', () => {
  const confirm = jest.fn();
  return { requestConfirm: confirm, useConfirm: () => confirm };
});
// They have tests of their own.
jest.mock('@/messages', () => ({ Comments: () => null }));
jest.mock('@/core/photos/receipt-addresses');
jest.mock('./expense-data');

/**
 * Has the shape of a UUID because the page passes the id through recordId before loading. The last
 * test shows that an id such as "x" never gets as far as a fetch.
 */
const ID = '3f9a2c1e-0000-4000-8000-000000000000';
const { fetchExpense, fetchExpenseHistory } = jest.mocked(data);
const { signReceiptPhotos } = jest.mocked(addresses);
const confirm = jest.mocked(requestConfirm);

/**
 * id, user_id and short_name are all the same word, so an expected label such as "Ben decides" can
 * be matched to paid_by at a glance.
 */
const member = (id: string, fields = {}) => ({
  id,
  user_id: id,
  role: 'member',
  left_at: null,
  short_name: id,
  full_name: `${id} Lee`,
  profile: { name: `${id} Lee`, is_placeholder: false, merged_into: null },
  ...fields,
});
/**
 * Shares in a request are in cents, while the expense's own amounts are in whole currency units:
 * 500 here is read as $5.00. Ben is absent from the new shares, which has to show as $0.00 and not
 * as unchanged.
 */
const request = (fields = {}) => ({
  id: 'request',
  edited_by: 'Cai',
  edited_at: '2025-01-06',
  status: 'pending',
  changes: [
    { field: 'description', from: 'Pizza', to: 'Pasta' },
    { field: 'shares', from: { Ada: 500, Ben: 500 }, to: { Ada: 1000 } },
  ],
  deletes: null,
  ...fields,
});
const expense = (fields = {}) =>
  ({
    id: ID,
    house_id: 'house',
    paid_by: 'Ben',
    created_by: 'Ben',
    description: 'Pizza',
    amount: 10,
    expense_date: '2025-01-05',
    created_at: '2025-01-05T10:00:00Z',
    category: null,
    split_mode: 'equal',
    settlement_id: null,
    expense_splits: ['Ada', 'Ben'].map((user_id) => ({ user_id, amount: 5 })),
    expense_items: [],
    expense_edits: [],
    ...fields,
  }) as unknown as data.ExpenseDetail;

/** Opens the expense as Ada sees it. */
async function open(
  detail: data.ExpenseDetail | null,
  { mode = 'ask', me = {}, params = {} }: { mode?: string; me?: object; params?: object } = {},
) {
  // The mocks have to be in place before render, since the page reads the link's parameters and
  // the session on its first pass.
  jest.mocked(useLocalSearchParams).mockReturnValue({ id: ID, ...params });
  jest.mocked(useSession).mockReturnValue({
    session: { user: { id: 'Ada' } },
    house: { id: 'house', type: 'house', currency: 'AUD', settings: { expense_changes: mode } },
    members: [member('Ada', me), member('Ben'), member('Cai')],
  } as never);
  fetchExpense.mockResolvedValue(detail);
  await render(<ExpenseView />);
}

/**
 * Returns the labels in the order they are rendered, so the expectations check the order of the
 * buttons as well as their presence. The sheet's own Close button is left out.
 */
const buttons = () =>
  screen
    .getAllByRole('button')
    .map((button) => String(button.props['aria-label'] ?? button.props.accessibilityLabel))
    .filter((label) => label !== 'Close');

beforeEach(() => {
  // Clears the recorded calls but keeps the implementations, so the defaults are set again below.
  // Without that, the signed address from the photo test would carry over into the tests after it.
  jest.clearAllMocks();
  fetchExpenseHistory.mockResolvedValue([]);
  signReceiptPhotos.mockResolvedValue(new Map());
  jest.mocked(resolveExpenseRequest).mockResolvedValue({});
});

const ASKED = { edited_by: 'Ada', changes: [], deletes: true };

// The expected lists are exact, so an extra button fails a row just as a missing one does. Rows
// that leave the mode out run with "ask", under which Ada, who neither paid nor created the
// expense, has to ask Ben.
test.each<[string, object, Parameters<typeof open>[1], string[]]>([
  ['others ask first', {}, {}, ['Suggest an edit, Ben decides', 'Ask to delete this expense']],
  [
    'whoever has asked waits',
    { expense_edits: [request(ASKED)] },
    {},
    ['Withdraw this request', 'Suggest an edit, Ben decides', 'Asked to delete, waiting on Ben'],
  ],
  ['anyone may change it', {}, { mode: 'anyone' }, ['Edit this expense', 'Delete this expense']],
  ['owners change it', { paid_by: 'Ada' }, {}, ['Edit this expense', 'Delete this expense']],
  [
    'owners answer',
    { created_by: 'Ada', expense_edits: [request()] },
    { mode: 'owners' },
    ['Approve', 'Decline', 'Edit this expense', 'Delete this expense'],
  ],
  ['others may file it', {}, { mode: 'owners' }, ['Change category']],
  ['whoever left looks on', {}, { me: { left_at: '2025-02-01' } }, []],
  ['a settled one is locked', { settlement_id: 's', created_by: 'Ada', expense_edits: [request()] }, {}, []],
])('%s', async (_, fields, options, expected) => {
  await open(expense(fields), options);
  // Waits for the loaded page first. The rows that expect no buttons could otherwise pass on the
  // loading skeleton.
  expect(await screen.findByText('Paid by')).toBeVisible();
  expect(buttons()).toEqual(expected);
});

test('somebody who is new to this phone is looked up', async () => {
  const refreshHouse = jest.fn(async () => {});
  jest.mocked(useLocalSearchParams).mockReturnValue({});
  jest.mocked(useSession).mockReturnValue({
    house: { id: 'house', type: 'house' },
    members: [member('Ada')],
    refreshHouse,
  } as never);
  // Ben is on the expense but not among the members, which sets off the lookup. Each render builds
  // a new expense object, so the single call expected below shows that the hook does not depend on
  // object identity to avoid asking again.
  const { rerender } = await renderHook(() => useExpenseGroup(expense()));
  await rerender({});
  expect(refreshHouse).toHaveBeenCalledTimes(1);
});

test('a request that somebody else has answered first is explained, and the page shows how things stand', async () => {
  await open(expense({ created_by: 'Ada', expense_edits: [request()] }));
  expect(
    await screen.findByText(
      'Cai · Renamed “Pizza” → “Pasta” · Shares: You $5.00 → $10.00, Ben $5.00 → $0.00',
    ),
  ).toBeVisible();
  confirm.mockResolvedValueOnce(true);
  // Ada approves, but the answer says that the request was denied already. The next fetch returns
  // it as denied, so the Approve button has to go as well as the message appear.
  jest.mocked(resolveExpenseRequest).mockResolvedValueOnce({ already: true, status: 'denied' });
  fetchExpense.mockResolvedValue(
    expense({ created_by: 'Ada', expense_edits: [request({ status: 'denied' })] }),
  );
  await fireEvent.press(screen.getByRole('button', { name: 'Approve' }));
  expect(jest.mocked(showHeadsUp).mock.lastCall?.[0]).toMatchObject({
    title: 'Already handled',
    message: 'That request had already been declined.',
  });
  expect(screen.queryByRole('button', { name: 'Approve' })).toBeNull();
});

test('a step refused because the expense was settled meanwhile is no longer offered', async () => {
  await open(expense());
  confirm.mockResolvedValueOnce(false);
  // The settlement arrives between opening the page and pressing the button. Although the question
  // is answered with false, the page has to load again, or the old buttons would stay.
  fetchExpense.mockResolvedValue(expense({ settlement_id: 's' }));
  await fireEvent.press(await screen.findByRole('button', { name: 'Ask to delete this expense' }));
  expect(await screen.findByText(/^Settled & locked/)).toBeVisible();
  expect(buttons()).toEqual([]);
});

test('a photo without an address gets one when the app comes back', async () => {
  await open(expense({ receipt_path: 'house/photo.jpg' }));
  expect(await screen.findByText('Paid by')).toBeVisible();
  expect(buttons()).not.toContain('View receipt');
  // Until here signing returned an empty map, so there was a path but no address and hence no
  // button. dataChanged has to make the page sign the photo again, not just reload the expense.
  signReceiptPhotos.mockResolvedValue(new Map([['house/photo.jpg', 'https://photo']]));
  await act(async () => dataChanged());
  expect(await screen.findByRole('button', { name: 'View receipt' })).toBeVisible();
});

test('an expense deleted here stays on the page until that has closed', async () => {
  jest.mocked(router.canGoBack).mockReturnValue(true);
  await open(expense({ created_by: 'Ada' }));
  // Keeps the confirmation unanswered so that the test can let a reload find the expense gone
  // while the dialog is still open. The page must neither blank nor close until answer(true) is
  // called.
  let answer = (_: boolean) => {};
  confirm.mockReturnValueOnce(new Promise((resolve) => (answer = resolve)));
  await fireEvent.press(await screen.findByRole('button', { name: 'Delete this expense' }));
  // The question names $5.00, the size of one share, and not the full amount of 10.
  expect(confirm.mock.lastCall?.[1]).toMatchObject({ amount: '$5.00', groupType: 'house' });
  // mockClear forgets the fetch made on opening, so the waitFor below can only be satisfied by the
  // reload.
  fetchExpense.mockClear().mockResolvedValue(null);
  await act(async () => dataChanged());
  await waitFor(() => expect(fetchExpense).toHaveBeenCalled());
  expect(screen.getByText('Pizza')).toBeVisible();
  expect(router.back).not.toHaveBeenCalled();
  // The step itself offers the undo: the page may have been left before it ends.
  await act(async () => confirm.mock.lastCall?.[2]?.run?.());
  await act(async () => answer(true));
  // Exactly one step back: the reload that found nothing must not add a second one.
  expect(router.back).toHaveBeenCalledTimes(1);
  const toast = undoStore.current();
  expect(toast?.message).toBe('Expense deleted');
  // The toast store outlives the rendered page, so the toast is removed to keep it out of later
  // tests.
  undoStore.dismiss(toast?.id ?? 0);
});

// The first column is the request id in the link. "gone" matches no request on the expense, which
// reads as withdrawn; the other rows match and are told apart by status.
test.each([
  ['gone', {}, 'That change request has been withdrawn.'],
  ['request', { status: 'expired' }, 'That request expired when the expense was settled up.'],
  ['request', { status: 'denied' }, 'That request was declined, so nothing here moved.'],
])('a link to the request %s %j says what became of it', async (edit, fields, line) => {
  await open(expense({ expense_edits: [request(fields)] }), { params: { edit } });
  expect(await screen.findByText(line)).toBeVisible();
});

test('an expense that is not there, a link that names none, and no network', async () => {
  await open(null);
  expect(await screen.findByText('Not found')).toBeVisible();
  await screen.unmount();

  await open(expense(), { params: { id: 'x' } });
  expect(await screen.findByText('Not found')).toBeVisible();
  // The single call belongs to the first open; the malformed id added none.
  expect(fetchExpense).toHaveBeenCalledTimes(1);
  await screen.unmount();

  await open(expense());
  await screen.unmount();
  // Only the next fetch fails. The value set by open still stands behind it, so Retry finds the
  // expense.
  fetchExpense.mockRejectedValueOnce(new Error('Network request failed'));
  await render(<ExpenseView />);
  await fireEvent.press(await screen.findByRole('button', { name: 'Retry' }));
  expect(await screen.findByText('Paid by')).toBeVisible();
});
