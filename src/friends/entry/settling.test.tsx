/*
 * Tests recording a payment on the real entry screen. The ledger fetch and addEntry are mocked, so
 * each test decides which balance the server reports and how a save ends, while the form, the
 * cache and the balance sums run as they are. The label of the commit button shows which amount
 * the screen would record, so the tests wait for that label after each change of the ledger.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { dataChanged } from '@/core/data/data-changed';
import { ledgerCacheKey, writeMemory } from '@/core/data/focus-cache';
import type { LedgerEntryRecord, LedgerFriendRecord } from '@/money/records';
import { showHeadsUp, showProblem } from '@/shell/alerts';
import { fetchPersonalLedger } from '../ledger/ledger-data';
import { addEntry } from '../ledger/ledger-entries';
import { PersonalEntryScreen } from './personal-entry';

jest.mock('expo-router', () => ({
  router: { back: jest.fn(), canGoBack: () => true },
  useIsFocused: () => true,
  useNavigation: () => ({ isFocused: () => true }),
  // Stands in for focus on a screen that is always focused: the effect runs on mount and again
  // when the callback changes. React is required inside because jest.mock factories are hoisted
  // above the imports.
  useFocusEffect: (effect: () => void) => jest.requireActual('react').useEffect(effect, [effect]),
}));
jest.mock('@/core/session/session-provider', () => ({
  useSession: () => ({ session: { user: { id: 'me' } } }),
}));
jest.mock('@/core/backend/client', () => ({ supabase: {} }));
jest.mock('@/core/photos/personal-photos', () => ({ useSignedPhotos: () => new Map() }));
jest.mock('@/shell/alerts');
jest.mock('@/ui/base/motion', () => ({
  ...jest.requireActual('@/ui/base/motion'),
  reduceMotion: () => true,
}));
// A plain button takes the place of the slide gesture, so a press commits and the disabled state
// can be read by role.
jest.mock('@/ui/controls/slide', () => ({
  SlideCommit: ({ label, onCommit, disabled }: { label: string; onCommit: () => void; disabled: boolean }) =>
    jest
      .requireActual('react')
      .createElement(jest.requireActual('@/ui').Button, { title: label, onPress: onCommit, disabled }),
}));
jest.mock('@/ui/days', () => ({ DatePicker: () => null }));
// Automatically mocked, so a test must give fetchPersonalLedger its answer before it renders the
// screen.
jest.mock('../ledger/ledger-data');
// BALANCE_CHANGED must equal the code that the first test rejects with, since the hook compares
// the two to tell this refusal from other errors.
jest.mock('../ledger/ledger-entries', () => ({
  addEntry: jest.fn(),
  BALANCE_CHANGED: 'WF017',
  newEntryId: () => `entry ${++mockIds}`,
}));

/**
 * Jest lets a hoisted factory refer to an outer variable if its name starts with mock. The factory
 * reads it when an id is asked for, and by then this line has run.
 */
let mockIds = 0;

/**
 * A ledger with a single loan. The amount is in dollars, so 9 appears as $9.00 and is sent as 900
 * cents.
 */
const ledgerWith = (amount: number) => ({
  friends: [{ id: 'jack', owner_id: 'me', name: 'Jack Tan' } as LedgerFriendRecord],
  entries: [
    { id: 'loan', owner_id: 'me', friend_id: 'jack', kind: 'they_owe', amount, occurred_on: '2026-03-05' },
  ] as LedgerEntryRecord[],
  splits: [],
});
const slide = (name: string | RegExp) => screen.getByRole('button', { name });

test('a payment goes by the balance of now: neither a remembered nor an outdated one is recorded', async () => {
  writeMemory(ledgerCacheKey('me'), ledgerWith(19));
  // Keeps the resolver of the pending fetch, so the screen can be looked at while it has nothing
  // but the remembered 19 dollars.
  let answer = (_: ReturnType<typeof ledgerWith>) => {};
  jest.mocked(fetchPersonalLedger).mockReturnValueOnce(new Promise((resolve) => (answer = resolve)));
  await render(<PersonalEntryScreen friend="jack" name="Jack Tan" kind="they_paid" />);
  // The label has no amount yet: a payment counts the balance as zero until a fresh ledger is in.
  expect(slide('Slide to record')).toBeDisabled();

  await act(async () => answer(ledgerWith(9)));
  // Jack records his payment on his own phone.
  jest.mocked(addEntry).mockRejectedValueOnce({ code: 'WF017' });
  // Must be set before the press, because the refused save reloads the ledger at once.
  jest.mocked(fetchPersonalLedger).mockResolvedValue(ledgerWith(4));
  await fireEvent.press(slide('Slide to record $9.00'));
  expect(await screen.findByRole('button', { name: 'Slide to record $4.00' })).toBeVisible();
  expect(showHeadsUp).toHaveBeenCalled();

  await fireEvent.press(slide('Slide to record $4.00'));
  expect(addEntry).toHaveBeenLastCalledWith(
    expect.objectContaining({ kind: 'they_paid', amountCents: 400, seenCents: 400 }),
  );
});

test('a payment that was stored though its answer got lost is not changed into the next one', async () => {
  const owed = ledgerWith(9);
  jest.mocked(fetchPersonalLedger).mockResolvedValue(owed);
  // Empties the call list first, since the calls below are read by index from 0.
  jest.mocked(addEntry).mockClear().mockRejectedValueOnce(new TypeError('Failed to fetch'));
  await render(<PersonalEntryScreen friend="jack" name="Jack Tan" kind="they_paid" />);
  await fireEvent.press(await screen.findByRole('button', { name: 'Slide to record $9.00' }));
  expect(showProblem).toHaveBeenCalled();

  // Jack owes two dollars more by then.
  const { id } = jest.mocked(addEntry).mock.calls[0]![0];
  const [loan] = owed.entries;
  // The lost payment appears under the id that was sent, so the balance is 9 - 9 + 2 = 2 dollars.
  const entries = [loan!, { ...loan!, id, kind: 'they_paid' as const }, { ...loan!, id: 'more', amount: 2 }];
  jest.mocked(fetchPersonalLedger).mockResolvedValue({ ...owed, entries });
  await act(async () => dataChanged());
  await fireEvent.press(await screen.findByRole('button', { name: 'Slide to record $2.00' }));
  const [, next] = jest.mocked(addEntry).mock.calls;
  expect(next![0]).toMatchObject({ amountCents: 200 });
  // A reused id would make the new payment pass for the stored one.
  expect(next![0].id).not.toBe(id);
});
