import type { SettlementRecord } from '@/core/records';
import { formatCents } from '@/money/money';
import { rangeLabel } from '@/money/settle-labels';
import { isDone } from '@/money/settle-periods';
import { plural } from '@/money/text';
import { sumOfTransfers } from '@/money/transfers';
import { Button, space } from '@/ui';

type AlsoUnpaidProps = {
  settlements: readonly SettlementRecord[];
  /** The one on show. */
  shown: string | null;
  today: string;
  currency: string;
  onOpen: (settlementId: string) => void;
  /** Where nothing else leads to older settle-ups: who may still have to say that their money never came. */
  receiver?: string;
};

/** Leads to the other settle-ups in which somebody still has to pay, which would be found by nobody. */
export const AlsoUnpaid = ({ settlements, shown, today, currency, onOpen, receiver }: AlsoUnpaidProps) =>
  settlements.map(({ id, start_date, end_date, settlement_transfers: transfers }) => {
    const left = (transfers ?? []).filter((transfer) => !isDone(transfer));
    const toCheck = (transfers ?? []).filter(
      ({ to_user, status }) => to_user === receiver && status === 'paid',
    );
    const [payments, state] = left.length ? [left, 'left'] : [toCheck, 'to check'];
    return (
      id !== shown &&
      payments.length > 0 && (
        <Button
          key={id}
          title={`${plural(payments.length, 'payment')} ${state} from ${rangeLabel(start_date, end_date ?? today)} · ${formatCents(sumOfTransfers(payments), currency)}`}
          variant="ghost"
          small
          onPress={() => onOpen(id)}
          style={{ marginTop: space[4] }}
        />
      )
    );
  });
