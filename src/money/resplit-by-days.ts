/** Splitting a bill anew after somebody's days at home have changed. The backend stores what the same rules give. */
import { addDays } from './dates';
import { daysAwayWithinPeriod, inclusiveDays, type Period } from './days-away';
import { resplitPeople } from './days-home';
import { toCents } from './money';
import type { DaysHome, ExpenseRecord, ExpenseSplitRecord } from './records';
import { plural } from './text';

/** One person's days away; without an end they are still away. */
export type AbsenceRange = { user_id: string; away_start: string; away_end: string | null };

/** An absence as it was, null when it is new, and as it is now, null when it is gone. */
export type AbsenceChange = { before: AbsenceRange | null; after: AbsenceRange | null };

/** Each person's part, in cents. */
type CentsOf = Record<string, number>;

export type ResplitPlan = {
  expenseId: string;
  description: string;
  old: CentsOf;
  new: CentsOf;
  changed: boolean;
};

/** A bill whose period ended earlier than this stays as it is. */
export const RESPLIT_WINDOW_DAYS = 100;

/**
 * Shares by days at home, adding up to the amount. A cent left over by rounding stays with whoever has it now, so
 * that a change which moves nobody's days leaves the bill alone.
 */
export function resplitCents(cents: number, home: Readonly<CentsOf>, old: Readonly<CentsOf>): CentsOf {
  const people = Object.entries(home).map(([id, days]) => ({ id, days: Math.max(0, Math.trunc(days)) }));
  const allDays = people.reduce((sum, { days }) => sum + days, 0);
  if (allDays === 0) return Object.fromEntries(people.map(({ id }) => [id, 0]));

  const parts = people.map(({ id, days }) => {
    const base = Math.floor((cents * days) / allDays);
    return { id, base, rest: cents * days - base * allDays, hadSpare: (old[id] ?? 0) > base };
  });
  const left = cents - parts.reduce((sum, { base }) => sum + base, 0);
  parts.sort((a, b) => b.rest - a.rest || Number(b.hadSpare) - Number(a.hadSpare) || (a.id < b.id ? -1 : 1));
  return Object.fromEntries(parts.map(({ id, base }, place) => [id, base + (place < left ? 1 : 0)]));
}

export function daysHomeFor(
  period: Period,
  people: readonly string[],
  absences: readonly AbsenceRange[],
): DaysHome {
  const days = inclusiveDays(period.start, period.end);
  const homeDays = (id: string) => {
    const own = absences.filter(({ user_id }) => user_id === id);
    const ranges = own.map(({ away_start, away_end }) => ({ start: away_start, end: away_end }));
    return Math.max(0, days - daysAwayWithinPeriod(period, ranges));
  };
  return { period_days: days, home: Object.fromEntries(people.map((id) => [id, homeDays(id)])) };
}

type ResplitRefusal = 'deleted' | 'settled' | 'not-by-days' | 'too-old';

/** Why a bill stays as it is; null when it may be split anew. */
export function resplitRefusal(bill: ExpenseRecord, today: string): ResplitRefusal | null {
  if (bill.deleted_at) return 'deleted';
  if (bill.settlement_id) return 'settled';
  const period = servicePeriod(bill);
  if (bill.split_mode !== 'prorated' || !period) return 'not-by-days';
  return period.end < addDays(today, -RESPLIT_WINDOW_DAYS) ? 'too-old' : null;
}

/**
 * What a bill's shares come to by the given absences; null when it can't be split by them. Whoever has left keeps
 * their share, and the others divide the rest.
 */
function planResplit(
  bill: ExpenseRecord,
  absences: readonly AbsenceRange[],
  today: string,
  leftIds: readonly string[] = [],
): ResplitPlan | null {
  const period = servicePeriod(bill);
  if (!period || resplitRefusal(bill, today)) return null;
  const people = resplitPeople(bill).filter((id) => !leftIds.includes(id));
  const { home } = daysHomeFor(period, people, absences);
  if (Object.values(home).every((days) => days === 0)) return null;
  const old = splitCents(bill.expense_splits ?? []);
  const kept = Object.fromEntries(Object.entries(old).filter(([id]) => leftIds.includes(id)));
  const rest = toCents(bill.amount) - Object.values(kept).reduce((sum, cents) => sum + cents, 0);
  const next = { ...kept, ...withoutZeros(resplitCents(rest, home, old)) };
  const { id: expenseId, description } = bill;
  // The form hands out odd cents in an order of its own, which alone is no reason to split a bill anew.
  const sameDays = people.every((id) => bill.split_days?.home?.[id] === home[id]);
  return { expenseId, description, old, new: next, changed: !sameCents(old, next, sameDays ? 1 : 0) };
}

/** The bills to which a change of somebody's time away gives other shares. */
export const billsToResplit = (
  bills: readonly ExpenseRecord[],
  absences: readonly AbsenceRange[],
  change: AbsenceChange,
  today: string,
  leftIds: readonly string[] = [],
): ResplitPlan[] =>
  bills
    .filter((bill) => touchesBill(change, bill))
    .flatMap((bill) => planResplit(bill, absences, today, leftIds) ?? [])
    .filter(({ changed }) => changed);

function touchesBill({ before, after }: AbsenceChange, bill: ExpenseRecord): boolean {
  const period = servicePeriod(bill);
  if (!period) return false;
  return [before, after].some(
    (range) =>
      range !== null &&
      range.away_start <= period.end &&
      (range.away_end === null || range.away_end >= period.start),
  );
}

export function resplitSummary(plans: readonly ResplitPlan[]): string {
  return `This changes ${plural(plans.length, 'bill')} (${plans.map(({ description }) => description).join(', ')}).`;
}

const servicePeriod = ({ service_period_start: start, service_period_end: end }: ExpenseRecord) =>
  start && end ? { start, end } : null;

const splitCents = (splits: readonly ExpenseSplitRecord[]): CentsOf =>
  withoutZeros(Object.fromEntries(splits.map(({ user_id, amount }) => [user_id, toCents(amount)])));

const withoutZeros = (cents: CentsOf): CentsOf =>
  Object.fromEntries(Object.entries(cents).filter(([, share]) => share !== 0));

const sameCents = (a: CentsOf, b: CentsOf, tolerance: number): boolean =>
  Object.keys({ ...a, ...b }).every((id) => Math.abs((a[id] ?? 0) - (b[id] ?? 0)) <= tolerance);
