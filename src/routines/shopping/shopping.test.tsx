/*
 * Drives the rendered list with presses, typing and fake time, while the data module, session and
 * live updates are mocked. `stored` is what a normal fetch answers, so a test reassigns it to play
 * a finished save or a housemate's change, and the next load brings it to the screen. `later`
 * holds an answer back, which opens a moment between a press and its outcome to look at the rows.
 * The cache, the latest toast and the mocks live outside the tests, so the hooks around each test
 * set them up or put them away.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { dataChanged } from '@/core/data/data-changed';
import { clearFocusCache, resetFocusCacheMemory } from '@/core/data/focus-cache';
import { useActiveMembers, useSession } from '@/core/session/session-provider';
import { hideToast, subscribeToast, type ToastRecord, undoStore } from '@/ui/toasts';
import { Shopping } from './shopping';
import * as data from './shopping-data';

jest.mock('@/core/session/session-provider', () => ({ useSession: jest.fn(), useActiveMembers: jest.fn() }));
jest.mock('@/core/backend/client', () => ({ supabase: {} }));
// No live update arrives here; tests announce a change from elsewhere with `dataChanged()`.
jest.mock('@/core/live/use-group-realtime', () => ({ useLiveList: () => {} }));
jest.mock('@/platform/random', () => ({ randomUuid: () => 'made on the phone' }));
jest.mock('./shopping-data');

const { fetchShoppingItems, addShoppingItem, setShoppingItemDone, clearDoneShoppingItems } =
  jest.mocked(data);

type Item = data.ShoppingItemRecord;

/** What the backend holds. */
let stored: Item[] = [];
/**
 * The latest toast the store sent out, kept so that a test can read its message or press its
 * action.
 */
let toast: ToastRecord | null = null;
subscribeToast((next) => {
  toast = next;
});

/**
 * The name doubles as the id, so expected calls can say `'Milk'` where the code passes an id.
 * Names within one list must therefore differ.
 */
const item = (name: string, done = false): Item => ({
  id: name,
  house_id: 'house',
  name,
  quantity: null,
  added_by: 'ada',
  done,
  created_at: '',
});

/** An answer that comes when the test wants it. */
function later<Answer = void>() {
  // These empty functions only give `settle` its type: a promise runs its executor at once, so the
  // real pair replaces them before `later` returns.
  let settle = { resolve: (_: Answer) => {}, reject: (_: unknown) => {} };
  const promise = new Promise<Answer>((resolve, reject) => {
    settle = { resolve, reject };
  });
  return {
    promise,
    // Settling inside `act` lets the state changes that follow reach the screen before the next
    // expectation.
    answer: (value: Answer) => act(async () => settle.resolve(value)),
    fail: () => act(async () => settle.reject(new Error('Network request failed'))),
  };
}

/**
 * Throws unless exactly one such checkbox is on the screen. A row that failed to be added has no
 * checkbox, so it doesn't match.
 */
const row = (name: string) => screen.getByRole('checkbox', { name: `${name}. Added by Ada` });
const press = (element: ReturnType<typeof row>) => fireEvent.press(element);
const pass = (ms: number) => act(async () => jest.advanceTimersByTime(ms));

beforeEach(async () => {
  // Done while timers are still real, so that nothing awaited here can hang on a fake timer that
  // nobody advances.
  await clearFocusCache();
  jest.useFakeTimers();
  jest.mocked(useSession).mockReturnValue({
    house: { id: 'house' },
    session: { user: { id: 'ada' } },
  } as never);
  jest.mocked(useActiveMembers).mockReturnValue([{ user_id: 'ada', full_name: 'Ada' }] as never);
  // Reads `stored` at each call, so later assignments count. It also replaces a lasting rejection
  // that an earlier test has set.
  fetchShoppingItems.mockImplementation(async () => stored);
});
afterEach(() => {
  // `toast` outlives a test, so one that is still up would be seen by the next.
  if (toast) hideToast(toast.id);
  jest.useRealTimers();
});

test('of two quick ticks the newer one shows, and is stored last', async () => {
  stored = [item('Milk')];
  await render(<Shopping />);
  const [tick, untick] = [later(), later()];
  setShoppingItemDone.mockReturnValueOnce(tick.promise).mockReturnValueOnce(untick.promise);
  await press(row('Milk'));
  expect(row('Milk')).toBeChecked();
  await press(row('Milk'));
  // The second press shows at once, but its save waits for the first answer; sent side by side,
  // the older one could land last.
  expect(setShoppingItemDone).toHaveBeenCalledTimes(1);
  // The backend now says ticked, which is already outdated on the phone: the waiting untick must
  // keep covering it.
  stored = [item('Milk', true)];
  await tick.answer();
  expect(row('Milk')).not.toBeChecked();
  stored = [item('Milk')];
  await untick.answer();
  expect(row('Milk')).not.toBeChecked();
  expect(setShoppingItemDone.mock.calls).toEqual([
    ['Milk', true],
    ['Milk', false],
  ]);
});

test('an item that was saved stays, also when the list cannot be read afterwards', async () => {
  stored = [item('Milk')];
  await render(<Shopping />);
  // Lasts for every fetch from here on, until another implementation is set further down.
  fetchShoppingItems.mockRejectedValue(new Error('Network request failed'));
  const field = screen.getByLabelText('Add to the shopping list');
  await fireEvent.changeText(field, '  Eggs ');
  await fireEvent(field, 'submitEditing');
  expect(field).toHaveDisplayValue('');
  await pass(1000);
  expect(addShoppingItem).toHaveBeenCalledWith(expect.objectContaining({ name: 'Eggs', addedBy: 'ada' }));
  expect(row('Eggs')).toBeVisible();
  // Milk from the last good load and the added Eggs make 2, though no load has brought Eggs back.
  expect(screen.getByText('2 things to get')).toBeVisible();

  // A housemate has taken it off again.
  fetchShoppingItems.mockImplementation(async () => stored);
  // This load succeeds and doesn't contain Eggs, so it outweighs the row kept on the phone and 2
  // becomes 1.
  await act(async () => dataChanged());
  await pass(50);
  expect(screen.getByText('1 thing to get')).toBeVisible();
});

test('the plus beside what was typed adds it', async () => {
  stored = [];
  await render(<Shopping />);
  const field = screen.getByLabelText('Add to the shopping list');
  // The button exists only while the trimmed text isn't empty.
  expect(screen.queryByRole('button', { name: 'Add' })).toBeNull();
  await fireEvent.changeText(field, 'Bread');
  await press(screen.getByRole('button', { name: 'Add' }));
  expect(addShoppingItem).toHaveBeenCalledWith(expect.objectContaining({ name: 'Bread' }));
  expect(field).toHaveDisplayValue('');
});

test('in a shop without a network the last list shows, and what cannot be added stays for another try', async () => {
  stored = [item('Milk')];
  const { unmount } = await render(<Shopping />);
  await pass(1000);
  await unmount();
  // The app was closed meanwhile.
  resetFocusCacheMemory();
  const offline = new Error('Network request failed');
  fetchShoppingItems.mockRejectedValue(offline);
  const page = await render(<Shopping />);
  expect(row('Milk')).toBeVisible();
  expect(screen.getByText(/What you see here may be out of date/)).toBeVisible();

  const field = screen.getByLabelText('Add to the shopping list');
  const [bread, eggs] = [later(), later()];
  addShoppingItem.mockReturnValueOnce(bread.promise).mockReturnValueOnce(eggs.promise);
  const add = async (name: string) => {
    await fireEvent.changeText(field, name);
    await fireEvent(field, 'submitEditing');
  };
  await add('Bread');
  // Fake time stops `Date` too, so without this step both rows could carry the same `created_at`.
  await pass(1);
  await add('Eggs');
  // The answers come in the reverse order of adding, and neither failure may push out the other
  // row.
  await eggs.fail();
  await bread.fail();
  expect(field).toHaveDisplayValue('');
  expect(toast).toMatchObject({ message: 'Couldn’t add that. Check your connection and try again.' });
  // Rows that failed outlive the screen: a fresh render still offers both for another try.
  await page.unmount();
  await render(<Shopping />);
  const failed = (name: string) => screen.queryByRole('button', { name: `${name}. Not added. Retry` });
  expect([failed('Bread'), failed('Eggs')]).not.toContain(null);

  // Forgets the first attempt to add Bread, so that only the retry can satisfy the next
  // expectation.
  addShoppingItem.mockReset();
  await press(failed('Bread')!);
  expect(addShoppingItem).toHaveBeenCalledWith(expect.objectContaining({ name: 'Bread' }));
  expect([failed('Bread'), row('Bread')]).toEqual([null, expect.anything()]);
  await press(screen.getByRole('button', { name: 'Delete Eggs' }));
  expect(failed('Eggs')).toBeNull();
});

test('a step that fails shows what was there before, and can be tried again', async () => {
  stored = [item('Milk', true)];
  await render(<Shopping />);
  await press(screen.getByRole('button', { name: 'Done, 1 item' }));
  setShoppingItemDone.mockRejectedValueOnce(new Error('Network request failed'));
  await press(row('Milk'));
  expect(row('Milk')).toBeChecked();
  expect(toast?.message).toBe('Couldn’t put that back on the list. Check your connection and try again.');
  const untick = later();
  setShoppingItemDone.mockReturnValueOnce(untick.promise);
  // The action repeats the step with the item as it was when pressed, `done: true`, so it asks for
  // `false` again.
  await act(async () => void toast?.action?.onPress());
  expect(row('Milk')).not.toBeChecked();
  expect(setShoppingItemDone).toHaveBeenLastCalledWith('Milk', false);
});

test('a tick that was saved shows, also when its answer got lost', async () => {
  stored = [item('Milk')];
  await render(<Shopping />);
  const tick = later();
  setShoppingItemDone.mockReturnValueOnce(tick.promise);
  await press(row('Milk'));
  // The save went through and only its answer fails, so loading again must win over going back to
  // the earlier state.
  stored = [item('Milk', true)];
  await tick.fail();
  expect(row('Milk')).toBeChecked();
});

test('clearing spares what was ticked or put back this moment and what is being deleted', async () => {
  stored = [item('Milk'), item('Bread', true), item('Eggs', true), item('Soap', true), item('Rice', true)];
  await render(<Shopping />);
  await press(screen.getByRole('button', { name: 'Done, 4 items' }));
  // Never answered, so Rice counts as put back but unsaved for the rest of the test.
  setShoppingItemDone.mockReturnValueOnce(later().promise);
  await press(row('Rice'));
  await press(screen.getByRole('button', { name: 'Delete Soap' }));
  expect(undoStore.current()?.message).toBe('“Soap” deleted');
  const tick = later();
  setShoppingItemDone.mockReturnValueOnce(tick.promise);
  await press(row('Milk'));

  const clear = later<Item[]>();
  clearDoneShoppingItems.mockReturnValueOnce(clear.promise);
  await press(screen.getByRole('button', { name: 'Clear' }));
  // The ids to spare, in the order of the saved list: Milk is settling, the delete of Soap is
  // held, and Rice shows as not done. That leaves Bread and Eggs to go.
  expect(clearDoneShoppingItems).toHaveBeenCalledWith('house', ['Milk', 'Soap', 'Rice']);
  // Gone at once, so that nobody clears twice and loses the way back.
  expect(screen.queryByRole('button', { name: 'Clear' })).toBeNull();
  expect(row('Milk')).toBeChecked();
  await clear.fail();
  // Bread and Eggs return. Milk is still settling in the card, Rice is unticked and Soap stays
  // hidden, so the fold counts 2.
  expect(screen.getByRole('button', { name: 'Done, 2 items' })).toBeVisible();
});

test('whoever clears what a housemate has just cleared has nothing to take back', async () => {
  stored = [item('Bread', true)];
  await render(<Shopping />);
  await press(screen.getByRole('button', { name: 'Done, 1 item' }));
  clearDoneShoppingItems.mockImplementationOnce(async () => {
    stored = [];
    return [];
  });
  await press(screen.getByRole('button', { name: 'Clear' }));
  await pass(50);
  expect(screen.getByText('Nothing on the list')).toBeVisible();
  // Without any undo the message is undefined, which `toContain` can't search; `String` lets the
  // check cover that case too.
  expect(String(undoStore.current()?.message)).not.toContain('cleared');
});

test('a list that cannot be loaded is not called empty, and one on the screen stays', async () => {
  fetchShoppingItems.mockRejectedValueOnce(new Error('Network request failed'));
  await render(<Shopping />);
  // With the cache cleared and the load failed there is no list at all, which must not read as an
  // empty one.
  expect(screen.queryByText('Nothing on the list')).toBeNull();
  stored = [{ ...item('Milk'), added_by: 'somebody who left' }];
  await press(screen.getByRole('button', { name: 'Retry' }));
  const milk = screen.getByRole('checkbox', { name: 'Milk. Added by Former housemate' });
  fetchShoppingItems.mockRejectedValueOnce(new Error('Network request failed'));
  await act(async () => dataChanged());
  await pass(50);
  expect(milk).toBeVisible();
});
