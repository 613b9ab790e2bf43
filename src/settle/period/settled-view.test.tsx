/*
 * Renders a whole `SettledView` and checks the figures and texts that one viewer reads as payments
 * change. `payment` builds a transfer from ben, and `view` puts an earlier payment into
 * `transfers` but not into `planned`, which is the difference the first two tests are about.
 */
import { render, screen } from '@testing-library/react-native';
import type { SettlementTransferRecord } from '@/core/records';
import { settlePeople } from '../people';
import type { TicketActions } from '../tickets/use-ticket-marks';
import { SettledView } from './settled-view';

// Jest hoists this above the imports, so modules that load the backend client get the empty object
// instead.
jest.mock('@/core/backend/client', () => ({ supabase: {} }));

const nothing = () => {};
const actions: TicketActions = {
  onPaid: nothing,
  onGotIt: nothing,
  onNudge: nothing,
  onMore: nothing,
  nudged: new Set(),
  nudging: new Set(),
  held: false,
};

/**
 * `id` is also the receiver, so a second payment to the same person needs its own id, as the cards
 * are keyed by it. `amount` is in whole currency units, unlike `totalCents`: 675 shows as $675.00.
 */
const payment = (id: string, status: SettlementTransferRecord['status'], amount: number) =>
  ({ id, status, amount, settlement_id: 's1', from_user: 'ben', to_user: id }) as SettlementTransferRecord;

/**
 * `transfers` reuses the very objects in `planned`, because the view matches them by identity.
 */
const view = (
  me: string,
  before: SettlementTransferRecord | null,
  planned: SettlementTransferRecord[],
  currency = 'AUD',
) => (
  <SettledView
    title="1 – 31 Mar"
    closedOn={null}
    who={settlePeople([], me, currency)}
    isTrip={false}
    totalCents={100_000}
    expenseCount={3}
    people={4}
    stamp={null}
    transfers={[...(before ? [before] : []), ...planned]}
    planned={planned}
    canTidy={() => false}
    actions={actions}
    onShare={nothing}
  />
);

test('what was paid before a period was locked in anew is listed, but not asked for again', async () => {
  const before = payment('ada', 'received', 675);
  const open = payment('cleo', 'pending', 5);
  const other = { ...payment('dan', 'pending', 9), from_user: 'cleo' };
  await render(view('ben', before, [open]));
  expect(screen.getByText('$675.00')).toBeVisible();
  expect(screen.getAllByText('$5.00').length).toBeGreaterThan(1);
  expect(screen.queryByText('$680.00')).toBeNull();
  // The only planned payment now goes from cleo to dan, so ben has a card for the earlier one but
  // nothing left to pay.
  await screen.rerender(view('ben', before, [other]));
  expect(screen.getByText('Nothing due now')).toBeVisible();
});

test('all is in only once what was paid before has arrived too', async () => {
  const before = payment('ada', 'paid', 675);
  const anew = (status: SettlementTransferRecord['status']) => ({
    ...payment('ada', status, 5),
    id: 'anew',
    from_user: 'cleo',
  });
  await render(view('ada', before, [anew('pending')]));
  expect(screen.getAllByText('$5.00').length).toBeGreaterThan(1);
  // The planned 5 has arrived, so the heading moves on to the earlier 675, which is paid but not
  // yet received.
  await screen.rerender(view('ada', before, [anew('received')]));
  expect(screen.getAllByText('$675.00').length).toBeGreaterThan(1);
  await screen.rerender(view('ada', { ...before, status: 'received' }, [anew('received')]));
  expect(screen.getByText('✓ All in')).toBeVisible();
});

test('what will not come is listed, but counts no more', async () => {
  const gone = { ...payment('ada', 'iou', 40), id: 'gone' };
  const arrived = payment('ada', 'received', 675);
  const rest = { ...payment('ada', 'pending', 5), id: 'rest' };
  await render(view('ada', null, [arrived, gone, rest], 'NZD'));
  // 675 received and 5 pending make 680; the `iou` of 40 is left out, otherwise it would be 720.
  expect(screen.getByText(/^\$680\./)).toBeVisible();
  await screen.rerender(view('ada', null, [arrived, gone], 'NZD'));
  expect(screen.getByText('✓ All in')).toBeVisible();
  // With only the `iou` left, no payment counts, which reads as nothing due and not as all in.
  await screen.rerender(view('ada', null, [gone], 'NZD'));
  expect(screen.getByText('Nothing due now')).toBeVisible();
});
