import { shortDate } from './dates';
import type { SettlementRecord } from './records';
import type { PeriodKind } from './settle-periods';
import { plural } from './text';

export const PERIOD_KIND_LABEL: Readonly<Record<PeriodKind, string>> = {
  open: 'Open',
  settled: 'Waiting on payments',
  closed: 'Settled',
};

export const PERIOD_EXPLAINER =
  'Open is everything logged since the last settle-up. Waiting on payments means the amounts are locked in and someone still has to pay. Settled means everyone has paid.';

/** Why the open period cannot be settled yet; `label` names the period that waits on payments, until `day` at most. */
export function blockedCaption(label: string, day: string): string {
  return `You can settle this once ${label} is settled, and from ${shortDate(day)} in any case.`;
}

/** "12 Mar", "3 – 12 Mar" or "28 Feb – 3 Mar" */
export function rangeLabel(start: string | null, end: string): string {
  if (!start || start === end) return shortDate(end);
  const sameMonth = start.slice(0, 7) === end.slice(0, 7);
  return `${sameMonth ? Number(start.slice(8, 10)) : shortDate(start)} – ${shortDate(end)}`;
}

/** "3 – 12 MAR · SETTLED · 5 EXPENSES" */
export function settledSectionLabel(
  settlement: Pick<SettlementRecord, 'status' | 'start_date' | 'end_date'>,
  count: number,
): string {
  const closed = settlement.status === 'closed';
  const heads = settlement.end_date
    ? [
        rangeLabel(settlement.start_date, settlement.end_date).toUpperCase(),
        closed ? 'SETTLED' : 'WAITING ON PAYMENTS',
      ]
    : [closed ? 'LAST SETTLED' : 'WAITING ON PAYMENTS'];
  return [...heads, plural(count, 'EXPENSE', 'EXPENSES')].join(' · ');
}
