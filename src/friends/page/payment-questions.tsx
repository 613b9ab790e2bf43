import type { PaymentToCheck } from '@/core/payments/transfer-data';
import { formatMoney } from '@/money/money';
import { Button, space } from '@/ui';
import { StepView } from '@/ui/base/step-view';
import { Answers, BannerCard } from './status-banner';

type PaymentQuestionsProps = {
  payments: readonly PaymentToCheck[];
  /** What the user calls the payer. */
  first: string;
  busy: boolean;
  onAnswer: (payment: PaymentToCheck, arrived: boolean) => void;
};

/** Asks for one payment after the other whether it has arrived. What was answered stays, with a way back. */
export function PaymentQuestions({ payments, first, busy, onAnswer }: PaymentQuestionsProps) {
  const answered = payments.filter(({ status }) => status !== 'paid');
  const question = payments.find(({ status }) => status === 'paid');
  const about = ({ amount, currency, group_name }: PaymentToCheck) =>
    `${formatMoney(amount, currency)} for ${group_name}`;
  return (
    <StepView step={payments.map(({ id, status }) => `${id} ${status}`).join()} style={{ gap: space[2] }}>
      {answered.map((payment) => {
        const arrived = payment.status === 'received';
        return (
          <BannerCard
            key={payment.id}
            icon={arrived ? 'checkmark-circle-outline' : 'close-circle-outline'}
            text={`${about(payment)}: ${arrived ? 'arrived' : 'not paid'}`}
            button={
              <Button
                title={arrived ? 'Not paid' : 'It’s arrived'}
                variant="ghost"
                small
                disabled={busy}
                onPress={() => onAnswer(payment, !arrived)}
              />
            }
          />
        );
      })}
      {question && (
        <BannerCard
          icon="cash-outline"
          text={`${first} says they’ve paid you ${about(question)}. Has it arrived?`}
        >
          <Answers
            yes="It’s arrived"
            no="Not paid"
            busy={busy}
            onAnswer={(arrived) => onAnswer(question, arrived)}
          />
        </BannerCard>
      )}
    </StepView>
  );
}
