import { useFocusData } from '@/core/data/use-focus-data';
import {
  fetchPaymentsToCheck,
  markNotPaid,
  markPaid,
  markReceived,
  type PaymentToCheck,
  undoPaid,
} from '@/core/payments/transfer-data';
import { failureWords } from '@/core/problems';
import { formatMoney } from '@/money/money';
import { ActionPill } from '@/settle';
import { control, Row, space, Text } from '@/ui';
import { StepView } from '@/ui/base/step-view';
import { useOneAtATime } from '@/ui/base/use-one-at-a-time';
import { showToast } from '@/ui/toasts';
import { AttentionCard } from './attention-card';

/** Payments that no settle-up shows the user: they have left the group, or its period is open again. */
export function PaymentsToCheckCard({ userId }: { userId: string }) {
  const { data, refresh } = useFocusData(fetchPaymentsToCheck, [userId], {
    cacheKey: `payments-to-check:${userId}`,
    beside: true,
  });
  const { busy, oneAtATime } = useOneAtATime();
  if (!data?.length) return null;

  const mark = (payment: PaymentToCheck, isDone: boolean) =>
    void oneAtATime(async () => {
      const [done, notPaid] = payment.to_pay ? [markPaid, undoPaid] : [markReceived, markNotPaid];
      try {
        await (isDone ? done : notPaid)(payment);
        const next = !isDone && afterNotPaid(payment);
        if (next) showToast(next);
      } catch (error) {
        showToast(failureWords(error, 'That didn’t save. Try again.'));
      }
      // What was refused has moved on, and what got no answer may have.
      await refresh();
    });

  return (
    <AttentionCard icon="cash-outline" title="PAYMENTS TO CHECK">
      <StepView step={data.map(({ id, status }) => `${id} ${status}`).join()}>
        {data.map((payment) => (
          <PaymentLine key={payment.id} payment={payment} busy={busy} onMark={mark} />
        ))}
      </StepView>
    </AttentionCard>
  );
}

type PaymentLineProps = {
  payment: PaymentToCheck;
  busy: boolean;
  onMark: (payment: PaymentToCheck, isDone: boolean) => void;
};

function PaymentLine({ payment, busy, onMark }: PaymentLineProps) {
  const { status, to_pay, other_name, receiver_name, amount, currency, group_name } = payment;
  /** What the user says of it once it is made. */
  const done = to_pay ? 'paid' : 'received';
  const [owed, paid] = to_pay
    ? [`You still owe ${other_name}`, `you paid ${other_name}`]
    : [`${other_name} still owes you`, `${other_name} paid ${receiver_name ?? 'you'}`];
  const state = status === 'pending' ? owed : status === done && !receiver_name ? `You said ${paid}` : paid;
  const text = `${state} ${formatMoney(amount, currency)} for ${group_name}`;
  const pill = { about: text, small: true, held: busy };
  return (
    <Row style={{ flexWrap: 'wrap', minHeight: control.target, columnGap: space[3] }}>
      <Text variant="caption" style={{ flexGrow: 1, flexShrink: 1, flexBasis: '60%' }}>
        {text}
      </Text>
      <Row style={{ gap: space[2], paddingVertical: 6, marginLeft: 'auto' }}>
        {status !== done && <ActionPill {...pill} marks={done} onPress={() => onMark(payment, true)} />}
        {status !== 'pending' && (
          <ActionPill {...pill} marks="unpaid" onPress={() => onMark(payment, false)} />
        )}
      </Row>
    </Row>
  );
}

/** Where a payment goes on that leaves the card. */
function afterNotPaid(payment: PaymentToCheck): string | null {
  const { settlement_id, to_pay, other_name, other_on_hovi, currency } = payment;
  if (!settlement_id) return 'The next settle-up asks for it again.';
  if (!other_on_hovi || currency !== 'AUD') return null;
  const [debtor, creditor] = to_pay ? ['You owe', other_name] : [`${other_name} owes`, 'you'];
  return `${debtor} ${creditor} that in your ledger now.`;
}
