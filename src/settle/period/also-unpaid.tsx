import type { SettlementRecord } from '@/core/records';
import { rangeLabel } from '@/money/settle-labels';
import { plural } from '@/money/text';
import { Button, space } from '@/ui';
import { paymentsLeft } from '../stamps/settle-stamp';

type AlsoUnpaidProps = {
  settlements: readonly SettlementRecord[];
  /** The one on show. */
  shown: string | null;
  today: string;
  onOpen: (settlementId: string) => void;
  /** Where nothing else leads to older settle-ups: who may still have to say that their money never came. */
  receiver?: string;
};

/** Leads to the other settle-ups in which somebody still has to pay, which would be found by nobody. */
export const AlsoUnpaid = ({ settlements, shown, today, onOpen, receiver }: AlsoUnpaidProps) =>
  settlements.map(({ id, start_date, end_date, settlement_transfers: transfers }) => {
    const left = paymentsLeft(transfers ?? []);
    const toCheck = (transfers ?? []).filter(
      ({ to_user, status }) => to_user === receiver && status === 'paid',
    ).length;
    const what = left ? `${plural(left, 'payment')} left` : `${plural(toCheck, 'payment')} to check`;
    return (
      id !== shown &&
      left + toCheck > 0 && (
        <Button
          key={id}
          title={`${what} from ${rangeLabel(start_date, end_date ?? today)}`}
          variant="ghost"
          small
          onPress={() => onOpen(id)}
          style={{ marginTop: space[4] }}
        />
      )
    );
  });
