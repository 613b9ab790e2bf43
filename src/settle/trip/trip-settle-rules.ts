import type { GroupBalances } from '@/core/groups/balances';
import type {
  ExpenseRecord,
  GroupSettings,
  SettlementRecord,
  SettlementTransferRecord,
} from '@/core/records';
import { addDays, dateStr, shortDate } from '@/money/dates';
import { rangeLabel } from '@/money/settle-labels';
import { isDone, isSettled, type SettleStage, settleStage } from '@/money/settle-periods';
import { namesLine } from '@/money/split-words';
import { plural, sentence } from '@/money/text';
import { perPersonTotals } from '../totals';

/** Everybody has paid, and there was something to pay. */
export const isPaidOff = (settlement: SettlementRecord | null) =>
  isSettled(settlement) && Boolean(settlement?.settlement_transfers?.length);

/** A trip shows as paid up with its last payment, before the settle-up itself has closed. */
export const tripStage = (current: SettlementRecord | null): SettleStage =>
  isPaidOff(current) ? 'closed' : settleStage(current);

export function tripTitle(
  { start_date, end_date }: GroupSettings,
  current: SettlementRecord | null,
  expenses: readonly Pick<ExpenseRecord, 'expense_date'>[],
  today: string,
): string {
  const [earliest = null] = expenses.map(({ expense_date }) => expense_date).sort();
  return rangeLabel(start_date ?? current?.start_date ?? earliest, end_date ?? current?.end_date ?? today);
}

/** "Still to pay in: Ana, Ben and You." */
export function stillToPay(balances: GroupBalances, labelOf: (userId: string) => string): string {
  const debtors = perPersonTotals(balances).filter(({ netCents }) => netCents < 0);
  if (debtors.length === 0) return 'Everyone is square.';
  return sentence(`Still to pay in: ${namesLine(debtors.map(({ userId }) => labelOf(userId)))}`);
}

export function lockInCaption(expenseCount: number, isSquare: boolean): string {
  if (isSquare) return 'Everyone is square, so the trip is settled as it is.';
  return `Everyone on the trip sees the result. Anything added later waits for the organiser to recalculate. The ${plural(expenseCount, 'expense')} here ${expenseCount === 1 ? 'is' : 'are'} locked in.`;
}

export function endCaption(expenseCount: number, toPay: string, organises: boolean): string {
  const told = 'New expenses stop, and everyone on the trip is told.';
  if (expenseCount === 0) return `${told} You can reopen the trip later.`;
  return organises
    ? `${told} ${toPay} You settle up next, and can reopen the trip before then.`
    : `${told} ${toPay} You settle up next, unless the organiser reopens the trip before then.`;
}

/** From which day on anybody may end a trip whose organiser doesn't; null while nothing waits for it. */
export function endableFrom(
  { end_date }: GroupSettings,
  unsettled: readonly Pick<ExpenseRecord, 'created_at'>[],
): string | null {
  if (end_date) return addDays(end_date, 7);
  const latest = unsettled
    .map(({ created_at }) => created_at)
    .sort()
    .at(-1);
  return latest ? addDays(dateStr(new Date(latest)), 30) : null;
}

export const notYetCaption = (from: string | null): string =>
  `Waiting for the organiser to end the trip.${from ? ` From ${shortDate(from)} anybody can.` : ''}`;

/** `from` is the day from which on anybody may settle what was logged since. */
export function loggedSinceCaption(count: number, from: string | null): string {
  const told = `${plural(count, 'expense')} logged since this was settled`;
  return from ? `${told}. From ${shortDate(from)} anybody can settle ${count === 1 ? 'it' : 'them'}.` : told;
}

/** Who has left with a payment still open; making the settle-up anew would change what they left with. */
export const whoHoldsIt = (
  transfers: readonly SettlementTransferRecord[],
  isMember: (userId: string) => boolean,
): string | undefined =>
  transfers
    .filter((transfer) => !isDone(transfer))
    .flatMap(({ from_user, to_user }) => [from_user, to_user])
    .find((userId) => !isMember(userId));

export const recalculableCaption = (name: string): string =>
  `${name} has left. Once their payment is done, this can be recalculated.`;

const RECENT_MS = 600_000;

/** Whether a payment was made in the last ten minutes. */
export const paidJustNow = ({ settlement_transfers }: SettlementRecord, now = Date.now()) =>
  (settlement_transfers ?? []).some(({ paid_at }) => paid_at && now - Date.parse(paid_at) < RECENT_MS);
