import type { GroupBalances } from '@/core/groups/balances';
import type { ExpenseRecord, SettlementRecord, SettlementTransferRecord } from '@/core/records';
import { formatCents } from '@/money/money';
import { rangeLabel } from '@/money/settle-labels';
import { OPEN_KEY, openPeriodStart, periodKind, pickerOrder } from '@/money/settle-periods';
import { textOrder } from '@/money/text';
import { orderedTransfers } from '@/money/transfers';
import { totalSpentCents } from '../totals';
import type { HouseSettleData } from './house-data';

/** One period that the settle screen can show. */
export type PeriodEntry = {
  key: string;
  /** Null for the open period. */
  settlement: SettlementRecord | null;
  /** Only the open period's. */
  expenses: ExpenseRecord[];
  expenseCount: number;
  balances: GroupBalances;
  transfers: SettlementTransferRecord[];
  start: string | null;
  end: string;
};

/** The open period first, then the settle-up that waits on payments, then the others. */
export function periodsOf(data: HouseSettleData | null, today: string): [PeriodEntry, ...PeriodEntry[]] {
  const settled = data ? [...(data.open ? [data.open] : []), ...data.history] : [];
  // The one that waits need not be the newest.
  const [latest = null] = [...settled].sort((a, b) => textOrder(b.end_date ?? '', a.end_date ?? ''));
  const ofSettlement = (settlement: SettlementRecord): PeriodEntry => ({
    key: settlement.id,
    settlement,
    expenses: [],
    expenseCount: data?.countsById.get(settlement.id) ?? 0,
    balances: data?.balancesById.get(settlement.id) ?? new Map(),
    transfers: orderedTransfers(settlement.settlement_transfers ?? []),
    start: settlement.start_date,
    end: settlement.end_date ?? today,
  });
  const current: PeriodEntry = {
    key: OPEN_KEY,
    settlement: null,
    expenses: data?.expenses ?? [],
    expenseCount: data?.expenses.length ?? 0,
    balances: data?.balances ?? new Map(),
    transfers: [],
    start: openPeriodStart(latest, data?.since ?? null, today),
    end: today,
  };
  return [current, ...settled.map(ofSettlement)];
}

export const periodTitle = ({ start, end }: Pick<PeriodEntry, 'start' | 'end'>) => rangeLabel(start, end);

/** The periods as one picks them. */
export const periodChoices = (periods: readonly PeriodEntry[], currency: string) =>
  pickerOrder(
    periods.map((period) => ({
      key: period.key,
      label: periodTitle(period),
      // Two of one day are told apart by what they come to.
      total: periods.some((other) => isTwin(other, period))
        ? formatCents(totalSpentCents(period.balances), currency)
        : null,
      kind: periodKind(period.settlement),
      end: period.end,
    })),
  );

const isTwin = (one: PeriodEntry, other: PeriodEntry) =>
  one !== other &&
  one.settlement !== null &&
  other.settlement !== null &&
  periodTitle(one) === periodTitle(other);
