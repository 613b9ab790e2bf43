import { rowDate } from '@/money/row-text';
/** The ledger as a chat: the user's lines at the right, the friend's at the left, in groups under their time. */

import { categoryInfo } from '@/money/categories';
import { addDays, dateStr, recentDay, WEEKDAYS, weekdayOf } from '@/money/dates';
import { ENTRY_METHODS, paymentOutcome, rowShape } from '@/money/ledger-rows';
import type { DirectLedgerRow } from '@/money/records';
import { twoDigits } from '@/money/text';
import { guessTyped } from '@/receipts';
import type { IconName } from '@/ui/icons/icon';

export type ChatLine = {
  row: DirectLedgerRow;
  /** Above the first line of a group. */
  stamp: string | null;
};

/** The longest pause within a group. */
const GROUP_GAP_MS = 3_600_000;

/** `at` is null for a line that was dated back: its time says nothing about that day. */
type LineMoment = { date: string; at: Date | null };

function lineMoment({ occurred_on, created_at }: DirectLedgerRow): LineMoment {
  const at = new Date(created_at);
  const sameDay = !Number.isNaN(at.getTime()) && dateStr(at) === occurred_on;
  return { date: occurred_on, at: sameDay ? at : null };
}

/** `rows` come newest first, and so do the lines. */
export function chatLines(rows: readonly DirectLedgerRow[], now = new Date()): ChatLine[] {
  const moments = rows.map(lineMoment);
  return rows.map((row, index) => {
    const moment = moments[index]!;
    return { row, stamp: startsGroup(moments[index + 1], moment) ? stampLabel(moment, now) : null };
  });
}

function startsGroup(before: LineMoment | undefined, line: LineMoment): boolean {
  if (before?.date !== line.date) return true;
  return !!before.at && !!line.at && line.at.getTime() - before.at.getTime() > GROUP_GAP_MS;
}

const stampLabel = ({ date, at }: LineMoment, now: Date) =>
  at ? `${dayLabel(date, now)} ${clockTime(at)}` : dayLabel(date, now);

export function clockTime(time: Date): string {
  const hour = time.getHours();
  return `${hour % 12 || 12}:${twoDigits(time.getMinutes())}${hour < 12 ? 'am' : 'pm'}`;
}

export function dayLabel(day: string, now: Date): string {
  const today = dateStr(now);
  const isThisWeek = day < today && day > addDays(today, -7);
  return recentDay(day, today) ?? (isThisWeek ? WEEKDAYS[weekdayOf(day)]! : rowDate(day, now));
}

export type Side = 'mine' | 'theirs';

export const bubbleSide = ({ signed_cents }: Pick<DirectLedgerRow, 'signed_cents'>): Side =>
  signed_cents > 0 ? 'mine' : 'theirs';

export type BubbleWords = {
  side: Side;
  cents: number;
  /** The amount came to the user. */
  plus: boolean;
  verb: string;
  detail: string;
};

export function bubbleWords(row: DirectLedgerRow): BubbleWords {
  const side = bubbleSide(row);
  const mine = side === 'mine';
  const cents = Math.abs(row.signed_cents);
  const note = row.note?.trim();
  switch (rowShape(row)) {
    case 'split': {
      const ways = row.split_ways ?? 0;
      return {
        side,
        cents,
        plus: false,
        verb: mine ? 'owes you' : 'you owe',
        detail: ways > 1 ? `Split ${ways} ways` : 'Split',
      };
    }
    case 'payment': {
      const method = ENTRY_METHODS.find(({ key }) => key === row.method)?.label;
      const paid = mine ? 'Paid back' : 'Paid you';
      return {
        side,
        cents,
        plus: !mine,
        verb: paymentOutcome(row) === 'settled' ? 'Settled up' : paid,
        detail: note || method || 'Payment',
      };
    }
    default:
      return { side, cents, plus: !mine, verb: mine ? 'Lent' : 'Lent you', detail: note || 'IOU' };
  }
}

/** The icon of what was bought, as far as the split's name tells. */
export function splitIcon(description: string | null): IconName {
  for (const groupType of ['house', 'trip'] as const) {
    const category = guessTyped(description ?? '', groupType);
    if (category) return categoryInfo(category, groupType).icon;
  }
  return 'receipt-outline';
}
