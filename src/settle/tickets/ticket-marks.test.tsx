/*
 * Plays the taps of payers and receivers through the real hook, cards and sheet, with the calls to
 * the backend mocked. A test sets stored as what the backend holds and may replace reload to
 * decide when a refresh ends; the component reads stored again on each render. Toasts are caught
 * by a subscription, since they are not part of the rendered tree. The last test needs no screen
 * and checks the rule for marking on behalf of others directly.
 */
import { act, fireEvent, render, screen } from '@testing-library/react-native';
import { View } from 'react-native';
import * as transferData from '@/core/payments/transfer-data';
import type { SettlementTransferRecord } from '@/core/records';
import { myTickets, withStatusMarks } from '@/money/transfer-tickets';
import { subscribeToast, type ToastRecord } from '@/ui/toasts';
import type { PayIdOf } from '../payid/use-pay-ids';
import { mayTidy, type SettlePeople, settlePeople } from '../people';
import { TicketCard } from './ticket-card';
import { useTicketMarks } from './use-ticket-marks';

// An empty client is enough, because the functions that would use it are mocked as well.
jest.mock('@/core/backend/client', () => ({ supabase: {} }));
jest.mock('@/core/payments/transfer-data');
/**
 * Unless told otherwise these mocks return undefined, which passes for success when awaited.
 * fetchIouBlockers is the exception: its result is chained with then, so a test that opens a
 * pending payment as payer, or any IOU, must give it an answer first.
 */
const data = jest.mocked(transferData);

const NAMES: Record<string, string> = { ada: 'Ada', ben: 'Ben', cleo: 'Cleo' };
const name = (userId: string) => NAMES[userId]!;
const nobody = () => false;
/**
 * Everybody is a member with an account except the one named as gone.
 */
const people = (me: string, gone?: string): SettlePeople => ({
  me,
  currency: 'AUD',
  name,
  label: name,
  fullName: name,
  photo: () => null,
  photoColor: () => null,
  placeholder: nobody,
  member: (userId) => userId !== gone,
});

/**
 * The payer's id doubles as the transfer's id, so payers must differ within one test, and blockers
 * are keyed "ben". The amount is in dollars: 84.3 shows as $84.30.
 */
const transfer = (from_user: string, status: SettlementTransferRecord['status'] = 'pending') =>
  ({
    id: from_user,
    settlement_id: 's1',
    from_user,
    to_user: 'ada',
    amount: 84.3,
    status,
  }) as SettlementTransferRecord;

/** What the backend holds. */
let stored: SettlementTransferRecord[];
/** Lets the screen's reload through. */
let reload: () => Promise<void>;
/**
 * Holds the latest toast and is not cleared between tests, so it says something only after an
 * action that shows one.
 */
let toast: ToastRecord | null = null;
subscribeToast((shown) => {
  toast = shown;
});

type SlipsProps = { me: string; held?: boolean; gone?: string; payIdOf?: PayIdOf };

/**
 * Stands in for a screen: marks are laid over the stored transfers, the result becomes the
 * viewer's tickets, and the sheet is drawn after them.
 */
function Slips({ me, held, gone, payIdOf = () => null }: SlipsProps) {
  // Wrapped in a function so that a reload replaced by a test is looked up at the time of the
  // call.
  const { marks, actions, sheet } = useTicketMarks({ name, refresh: () => reload(), held });
  const who = people(me, gone);
  const { settlement_transfers } = withStatusMarks({ settlement_transfers: stored }, marks);
  return (
    <View>
      {myTickets(settlement_transfers, me, nobody).map((ticket) => (
        <TicketCard key={ticket.transfer.id} ticket={ticket} who={who} actions={actions} />
      ))}
      {sheet({ who, period: '1 – 31 Mar', payIdOf })}
    </View>
  );
}

/**
 * Gives null for a missing button, which suits checks for absence; press below throws instead, so
 * each press also proves that the button is there.
 */
const button = (label: string | RegExp) => screen.queryByRole('button', { name: label });
const press = (label: string | RegExp) => fireEvent.press(screen.getByRole('button', { name: label }));
const pass = (time: number) => act(async () => jest.advanceTimersByTime(time));

// Clearing the mocks forgets their calls but not an answer set with mockResolvedValue. The fresh
// reload ends at once, and Ben owing Ada is the starting point for most tests.
beforeEach(() => {
  jest.useFakeTimers();
  jest.clearAllMocks();
  reload = async () => {};
  stored = [transfer('ben')];
});
afterEach(() => jest.useRealTimers());

test('nothing is paid while the screen shows what was known before', async () => {
  // The same press is made twice, first held and then not, so the second shows that the label was
  // right and only the hold stopped the first.
  await render(<Slips me="ben" held />);
  await press('Paid, $84.30 to Ada');
  expect(data.markPaid).not.toHaveBeenCalled();
  await screen.rerender(<Slips me="ben" />);
  await press('Paid, $84.30 to Ada');
  expect(data.markPaid).toHaveBeenCalled();
});

test('a tap shows at once, and stays until the screen has loaded what it made', async () => {
  // Replaced once the refresh starts; calling it then ends the refresh at a moment the test
  // chooses.
  let loaded = () => {};
  reload = () =>
    new Promise((resolve) => {
      loaded = resolve;
    });
  await render(<Slips me="ben" />);
  await press('Paid, $84.30 to Ada');
  expect(data.markPaid).toHaveBeenCalledWith(stored[0]);
  // The stored transfer is still pending here, so it is the mark alone that has replaced the
  // button.
  expect(button(/^Paid/)).toBeNull();
  screen.getByText('Paid');
  // Has to change before the refresh ends, so that the ticket still reads as paid when the mark is
  // no longer needed.
  stored = [transfer('ben', 'paid')];
  await act(async () => loaded());
  expect(button(/^Paid/)).toBeNull();
});

test('a refusal is told and taken back; anything else can be tried again', async () => {
  // Queued in order: the first press meets a refusal, the second a failure that may be retried,
  // and the retry gets the default success.
  data.markReceived.mockRejectedValueOnce(new Error('That payment isn’t waiting on a payment'));
  data.markReceived.mockRejectedValueOnce(new Error('That didn’t save. Try again.'));
  await render(<Slips me="ada" />);
  await press('Got it, $84.30 from Ben');
  // Finding the button again proves that the first mark was taken back. The toast checked next
  // belongs to this second press.
  await press('Got it, $84.30 from Ben');
  expect(toast).toMatchObject({ message: 'Couldn’t mark that as received.', action: { label: 'Retry' } });
  expect(button(/^Got it/)).not.toBeNull();
  await act(async () => toast!.action!.onPress());
  // Two presses and one retry.
  expect(data.markReceived).toHaveBeenCalledTimes(3);
});

test('nobody is said to have no PayID until that is known', async () => {
  // An empty map blocks nothing. Both renders leave the button disabled, so it is the wording that
  // tells unknown from missing.
  data.fetchIouBlockers.mockResolvedValueOnce(new Map());
  await render(<Slips me="ben" payIdOf={() => undefined} />);
  await press('More about $84.30 to Ada');
  screen.getByRole('button', { name: 'Copy PayID. Paste it into your bank app', disabled: true });
  // The sheet stays open through this, as its state lives in the hook; the default lookup now
  // answers null.
  await screen.rerender(<Slips me="ben" />);
  screen.getByRole('button', { name: 'Copy PayID. Ada hasn’t added a PayID yet', disabled: true });
});

test('whoever still owes somebody who has left finds how to pay them, or why not', async () => {
  // Ada is no member and has no PayID, yet the row must stay because the payment is pending. The
  // blocker removes the IOU steps.
  data.fetchIouBlockers.mockResolvedValueOnce(new Map([['ben', 'left']]));
  await render(<Slips me="ben" gone="ada" />);
  await press('More about $84.30 to Ada');
  screen.getByRole('button', { name: 'Copy PayID. Ada hasn’t added a PayID yet', disabled: true });
});

test('one reminder a day', async () => {
  stored = [transfer('ben'), transfer('cleo')];
  data.nudgeTransfer.mockResolvedValueOnce();
  // The code is what counts: the call fails, but it shows that Cleo was reminded today, so her
  // button ends up like Ben's.
  data.nudgeTransfer.mockRejectedValueOnce(Object.assign(new Error('…'), { code: 'WV011' }));
  await render(<Slips me="ada" />);
  await press('Sends Ben a reminder');
  expect(toast?.message).toBe('Reminder sent to Ben');
  await press('Sends Cleo a reminder');
  expect(toast?.message).toBe('You’ve sent a reminder today. Try again tomorrow.');
  expect(screen.getAllByRole('button', { name: 'Reminder sent', disabled: true })).toHaveLength(2);
});

test('a part is paid now and the rest becomes an IOU, unless an IOU isn’t possible', async () => {
  // The sheet is opened twice and asks each time: the first answer blocks the IOU, the second
  // holds null, which means possible.
  data.fetchIouBlockers.mockResolvedValueOnce(new Map([['ben', 'left']]));
  data.fetchIouBlockers.mockResolvedValueOnce(new Map([['ben', null]]));
  await render(<Slips me="ben" />);
  await press('More about $84.30 to Ada');
  expect(button(/^Pay later/)).toBeNull();
  screen.getByRole('button', { name: /^Copy PayID/, disabled: true });

  await press('More about $84.30 to Ada');
  await press(/^Pay part now/);
  const amount = screen.getByLabelText('Amount to pay Ada now, in AUD');
  expect(amount).toHaveProp('value', '50.00');
  // The whole sum is refused as a part, since both limits are exclusive.
  await fireEvent.changeText(amount, '84.30');
  screen.getByText('More than $0.00 and less than $84.30.');
  screen.getByRole('button', { name: 'Pay part now', disabled: true });
  await press('Half, $42.15');
  await press('Pay $42.15 and rest as IOU');
  // The part goes out in cents: half of 8430 is 4215, and the rest is left for the backend to
  // derive.
  expect(data.moveToIou).toHaveBeenCalledWith(stored[0], 4215);
  // The toast waits for the sheet to be gone, so the timers have to move before it can be read.
  await pass(1200);
  expect(toast?.message).toBe('$42.15 paid, $42.15 as an IOU. Ada is told.');
});

test('an IOU that stays in its ledger is not offered to be undone', async () => {
  stored = [transfer('ben', 'iou')];
  // Not a one-time answer, because the sheet is opened once for each viewer in the loop.
  data.fetchIouBlockers.mockResolvedValue(new Map([['ben', 'WV014']]));
  // Payer and receiver get different views but share the ledger row. Unmounting in between keeps
  // the second search from finding the first screen.
  for (const me of ['ben', 'ada']) {
    await render(<Slips me={me} />);
    await press(/^More about/);
    screen.getByLabelText('In your ledger. This IOU stays there');
    expect(button(/^(Undo IOU|Not okay)/)).toBeNull();
    await screen.unmount();
  }
});

test('a payment is marked for those who have left, once, and not for those who have just come', () => {
  // A null left_at means still a member; "newcomer" is left out of the list on purpose, to be
  // somebody the viewer's data doesn't know yet.
  const member = (user_id: string, left_at: string | null = null) => ({ user_id, left_at, profile: null });
  const who = settlePeople([member('me'), member('gone', '2026-01-05')] as never, 'me', 'AUD');
  const mayMark = (to_user: string, status: SettlementTransferRecord['status'] = 'pending') =>
    mayTidy({ from_user: 'other', to_user, status }, who, false);
  // Gone may be marked for, the unknown newcomer may not, and neither may the viewer, who is no
  // third party. Once paid, even the payment to gone is closed to it.
  expect([mayMark('gone'), mayMark('newcomer'), mayMark('me')]).toEqual([true, false, false]);
  expect(mayMark('gone', 'paid')).toBe(false);
});
