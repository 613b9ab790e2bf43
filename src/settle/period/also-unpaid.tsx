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
};

/** Leads to the other settle-ups in which a payment was taken back, which would be found by nobody. */
export const AlsoUnpaid = ({ settlements, shown, today, onOpen }: AlsoUnpaidProps) =>
  settlements.map(({ id, start_date, end_date, settlement_transfers }) => {
    const left = paymentsLeft(settlement_transfers ?? []);
    return (
      id !== shown &&
      left > 0 && (
        <Button
          key={id}
          title={`${plural(left, 'payment')} left from ${rangeLabel(start_date, end_date ?? today)}`}
          variant="ghost"
          small
          onPress={() => onOpen(id)}
          style={{ marginTop: space[4] }}
        />
      )
    );
  });
