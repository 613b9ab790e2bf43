import type { SettlementRecord, SettlementTransferRecord } from '@/core/records';
import { dateStr } from '@/money/dates';
import { MONTHS } from '@/money/month-names';
import { rangeLabel } from '@/money/settle-labels';
import { plural } from '@/money/text';

/** A rubber stamp: a big word, and a small line under it. */
export type StampText = { big: string; small: string };

export type SettleStamp = StampText & {
  /** Just earned: it drops onto the card. */
  fresh?: boolean;
  onLanded?: () => void;
};

/** The big word while somebody still has to pay. */
export const WAITING = 'WAITING';

/** How a settle-up stands; `left` counts the payments that nobody has marked yet. */
export type LockedState = { status: SettlementRecord['status']; left: number };

export const paymentsLeft = (transfers: readonly Pick<SettlementTransferRecord, 'status'>[] | undefined) =>
  (transfers ?? []).filter(({ status }) => status === 'pending').length;

const leftLine = (left: number) => `${plural(left, 'PAYMENT', 'PAYMENTS')} LEFT`;

const monthName = (date: string) => MONTHS[Number(date.slice(5, 7)) - 1] ?? '';

/** "MARCH", or "28 FEB – 3 MAR" when the period began in another month. */
function stampPeriod(start: string | null, end: string): string {
  if (start && start.slice(0, 7) !== end.slice(0, 7)) return rangeLabel(start, end).toUpperCase();
  return monthName(end).toUpperCase();
}

/** A house's period; the open one has no stamp. */
export function periodStamp(state: LockedState | null, start: string | null, end: string): StampText | null {
  if (!state) return null;
  if (state.status === 'closed') return { big: 'SETTLED', small: stampPeriod(start, end) };
  return { big: WAITING, small: state.left > 0 ? leftLine(state.left) : stampPeriod(start, end) };
}

/** "5 MAR 2025" */
function stampDate(date: string): string {
  const [year, , day] = date.slice(0, 10).split('-');
  return `${Number(day)} ${monthName(date).slice(0, 3)} ${year}`.toUpperCase();
}

type TripState = {
  status: string;
  /** The last day of its settle-up. */
  lockedOn: string | null;
  endedOn: string;
  locked: LockedState | null;
};

export function tripStamp({ status, lockedOn, endedOn, locked }: TripState): StampText | null {
  if (status === 'active') return null;
  if (!lockedOn) return { big: 'TRIP ENDED', small: stampDate(endedOn) };
  if (!locked || locked.status === 'closed') return { big: 'SETTLED', small: stampDate(lockedOn) };
  return { big: WAITING, small: locked.left > 0 ? leftLine(locked.left) : stampDate(lockedOn) };
}

/** The day on which a trip ended, by the phone's clock. */
export function tripEndedOn(
  settings: { ended_at?: string | null; end_date?: string | null },
  fallback: string,
): string {
  return settings.ended_at ? dateStr(new Date(settings.ended_at)) : (settings.end_date ?? fallback);
}

/** As a screen reader says it: "Settled, March", "Waiting, 2 payments left". */
export function stampLabel({ big, small }: StampText): string {
  const sentence = (text: string) => text.charAt(0) + text.slice(1).toLowerCase();
  const line = small.endsWith('LEFT') ? small.toLowerCase() : small.split(' ').map(sentence).join(' ');
  return `${sentence(big)}, ${line}`;
}
