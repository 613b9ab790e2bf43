import { inclusiveDays } from '@/money/days-away';
import type { ExpenseDetail } from './expense-data';

export type BillingPeriod = { start: string; end: string };

type HomeDays = {
  periodDays: number;
  people: { userId: string; amount: number; home: number; away: number }[];
  /** The days at home of everybody together. */
  personDays: number;
  /** In currency units, not rounded. */
  perDay: number;
};

/** The days that a bill split by days at home is for; null for any other bill. */
export const billingPeriod = ({
  split_mode,
  service_period_start: start,
  service_period_end: end,
}: ExpenseDetail): BillingPeriod | null =>
  split_mode === 'prorated' && start && end ? { start, end } : null;

/** The sum behind such a bill. Days stored with it hold over those that the logged absences give now. */
export function homeDays(
  expense: ExpenseDetail,
  { start, end }: BillingPeriod,
  presence: ReadonlyMap<string, number> | null,
): HomeDays {
  const stored = expense.split_days?.home;
  const periodDays = (stored && expense.split_days?.period_days) || inclusiveDays(start, end);
  const people = expense.expense_splits.map(({ user_id: userId, amount }) => {
    const days = stored?.[userId] ?? presence?.get(userId) ?? periodDays;
    const home = Math.min(Math.max(days, 0), periodDays);
    return { userId, amount, home, away: periodDays - home };
  });
  const personDays = people.reduce((sum, { home }) => sum + home, 0);
  return { periodDays, people, personDays, perDay: personDays ? expense.amount / personDays : 0 };
}
