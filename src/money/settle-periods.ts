/**
 * The life of a settle-up. The open period is everything logged since the last one and has no settlement. Locking it in
 * makes a settlement whose status is "open": it waits on payments. "closed" is one that everybody has paid.
 */

import { addDays, dateStr } from './dates';
import type { ExpenseRecord, SettlementRecord, SettlementTransferRecord } from './records';
import { textOrder } from './text';

/** The key of the period that has no settlement. */
export const OPEN_KEY = 'open';

export type PeriodKind = 'open' | 'settled' | 'closed';
export type SettleStage = PeriodKind | 'incoming';

type Transfer = Pick<SettlementTransferRecord, 'status'>;
type Settlement = Pick<SettlementRecord, 'status'> & { settlement_transfers?: readonly Transfer[] };
type Maybe<T> = T | null | undefined;

/** Paid, received, or turned into an IOU. */
export function isDone(transfer: Transfer): boolean {
  return transfer.status !== 'pending';
}

/** "settled": locked in and nothing has moved yet; "incoming": payments have started, or there are none to make. */
export function settleStage(settlement: Maybe<Settlement>): SettleStage {
  if (!settlement) return 'open';
  if (settlement.status === 'closed') return 'closed';
  const transfers = settlement.settlement_transfers ?? [];
  return transfers.length === 0 || transfers.some(isDone) ? 'incoming' : 'settled';
}

/** "settled" waits on payments, "closed" is paid up. */
export function periodKind(settlement: Maybe<Pick<Settlement, 'status'>>): PeriodKind {
  if (!settlement) return 'open';
  return settlement.status === 'closed' ? 'closed' : 'settled';
}

/** The day from which the open period no longer waits for this settle-up's payments. */
export const waitedFor = ({ created_at }: Pick<SettlementRecord, 'created_at'>): string =>
  addDays(dateStr(new Date(created_at)), 14);

/** The open period cannot be settled while an earlier settle-up waits on payments, for two weeks at most. */
export function settleBlocked(
  latest: Maybe<Pick<SettlementRecord, 'status' | 'created_at'>>,
  today: string,
): boolean {
  return latest?.status === 'open' && today < waitedFor(latest);
}

export function readyToClose(settlement: Maybe<Settlement>): boolean {
  return settlement?.status === 'open' && everyTransferDone(settlement);
}

/** Everybody has paid, whether or not the settle-up has been closed yet. */
export function isSettled(settlement: Maybe<Settlement>): boolean {
  return !!settlement && (settlement.status === 'closed' || everyTransferDone(settlement));
}

/** The period to show first: the one that waits on payments, if there is one. */
export function openingPeriodKey(latest: Maybe<Pick<SettlementRecord, 'id' | 'status'>>): string {
  return latest?.status === 'open' ? latest.id : OPEN_KEY;
}

/** The open period's first day: the day after the latest settle-up, else `since`, never later than today. */
export function openPeriodStart(
  latest: Maybe<Pick<SettlementRecord, 'end_date'>>,
  since: string | null,
  today: string,
): string | null {
  const start = latest?.end_date ? addDays(latest.end_date, 1) : since;
  return start && start > today ? today : start;
}

export function periodStartAfter(lastEnd: string | null, today: string): string | null {
  return openPeriodStart({ end_date: lastEnd }, null, today);
}

/** The day of the last payment or IOU, else the last day of the period. */
export function closedOn(
  settlement: Pick<SettlementRecord, 'end_date'> & {
    settlement_transfers?: readonly Pick<SettlementTransferRecord, 'paid_at' | 'iou_at'>[];
  },
): string | null {
  const days = (settlement.settlement_transfers ?? []).flatMap(({ paid_at, iou_at }) => {
    const doneAt = paid_at ?? iou_at;
    return doneAt ? [dateStr(new Date(doneAt))] : [];
  });
  return days.sort().at(-1) ?? settlement.end_date;
}

const KIND_ORDER: readonly PeriodKind[] = ['open', 'settled', 'closed'];

/** The open period, then what waits on payments, then what is paid up; the latest first. */
export function pickerOrder<Period extends { kind: PeriodKind; end: string }>(
  periods: readonly Period[],
): Period[] {
  return [...periods].sort(
    (a, b) => KIND_ORDER.indexOf(a.kind) - KIND_ORDER.indexOf(b.kind) || textOrder(b.end, a.end),
  );
}

export function feedSections<Expense extends Pick<ExpenseRecord, 'settlement_id'>>(
  expenses: readonly Expense[],
): { open: Expense[]; settled: Expense[] } {
  return {
    open: expenses.filter((expense) => !expense.settlement_id),
    settled: expenses.filter((expense) => expense.settlement_id),
  };
}

/** Whether the feed shows its settled expenses unfolded; `choice` is null until the user has folded them or not. */
export function settledSectionOpen(section: {
  shown: number;
  choice: boolean | null;
  filtering: boolean;
  status: SettlementRecord['status'] | null;
}): boolean {
  if (section.shown === 0) return false;
  return section.choice ?? (section.filtering || section.status === 'open');
}

function everyTransferDone(settlement: Settlement): boolean {
  const transfers = settlement.settlement_transfers ?? [];
  return transfers.length > 0 && transfers.every(isDone);
}
