import { act, fireEvent, render, screen } from '@testing-library/react-native';
import {
  fetchPaymentsToCheck,
  markNotPaid,
  markPaid,
  markReceived,
  undoPaid,
} from '@/core/payments/transfer-data';
import { showToast } from '@/ui/toasts';
import { PaymentsToCheckCard } from './payments-to-check-card';

jest.mock('@/core/payments/transfer-data', () => ({
  fetchPaymentsToCheck: jest.fn(),
  markNotPaid: jest.fn(),
  markPaid: jest.fn(),
  markReceived: jest.fn(),
  undoPaid: jest.fn(),
}));
jest.mock('@/ui/toasts');
jest.mock('@/settle', () => jest.requireActual('@/settle/tickets/payment-pills'));

const payment = {
  id: 'one',
  settlement_id: 's1' as string | null,
  status: 'pending',
  amount: 10,
  currency: 'AUD',
  group_name: 'Elm',
  to_pay: false,
  other_name: 'Ben',
  other_on_hovi: true,
  receiver_name: null as string | null,
};
const shown = () => screen.getAllByText(/^(Paid|Got it|Not paid)$/).map(({ props }) => props.children);

test.each([
  ['Ben still owes you $10.00 for Elm', {}, ['Got it'], markReceived, ''],
  [
    'Ben paid you $10.00 for Elm',
    { status: 'paid' },
    ['Got it', 'Not paid'],
    markNotPaid,
    'Ben owes you that in',
  ],
  [
    'You said Ben paid you $10.00 for Elm',
    { status: 'received' },
    ['Not paid'],
    markNotPaid,
    'Ben owes you that in',
  ],
  [
    'Ben paid you $10.00 for Elm',
    { status: 'paid', settlement_id: null },
    ['Got it', 'Not paid'],
    markNotPaid,
    'The next settle-up asks',
  ],
  [
    'Ben paid Leo $10.00 for Elm',
    { status: 'received', settlement_id: null, receiver_name: 'Leo' },
    ['Not paid'],
    markNotPaid,
    'The next settle-up asks',
  ],
  ['You still owe Ben $10.00 for Elm', { to_pay: true }, ['Paid'], markPaid, ''],
  [
    'You said you paid Ben €10.00 for Elm',
    { to_pay: true, status: 'paid', currency: 'EUR' },
    ['Not paid'],
    undoPaid,
    '',
  ],
] as const)('“%s” (%j) can be answered with %j', async (text, facts, presses, step, next) => {
  jest.clearAllMocks();
  const one = { ...payment, ...facts };
  jest.mocked(fetchPaymentsToCheck).mockResolvedValue([one]);
  await render(<PaymentsToCheckCard userId={JSON.stringify(one)} />);
  expect(await screen.findByText(text)).toBeVisible();
  expect(shown()).toEqual(presses);
  await act(() => new Promise((resolve) => setTimeout(resolve, 350)));
  await fireEvent.press(screen.getAllByRole('button').at(-1)!);
  expect(step).toHaveBeenCalledWith(one);
  expect(jest.mocked(showToast).mock.calls.join()).toMatch(next);
  expect(showToast).toHaveBeenCalledTimes(next ? 1 : 0);
});
