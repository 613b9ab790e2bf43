/** Bills that are split by the days that people were home. */
import type { DaysHome, ExpenseRecord } from './records';

type Bill = Pick<ExpenseRecord, 'split_mode' | 'split_days' | 'expense_splits'>;

/** Whom such a bill is for, those included who were away all the time. */
export const resplitPeople = ({ split_days, expense_splits = [] }: Bill): string[] =>
  split_days?.home ? Object.keys(split_days.home) : expense_splits.map(({ user_id }) => user_id);

/** The days with which a saved bill opens for editing: those saved with it, or else those that the absences give. */
export function byDaysEditDays(
  bill: Bill,
  periodDays: number,
  presence: ReadonlyMap<string, number>,
  fallbackIds: readonly string[],
): DaysHome {
  const saved = bill.split_days;
  if (bill.split_mode === 'prorated' && saved?.home && saved.period_days === periodDays) {
    return { period_days: periodDays, home: { ...saved.home } };
  }
  const people = resplitPeople(bill);
  const daysOf = (id: string) => Math.min(Math.max(presence.get(id) ?? periodDays, 0), periodDays);
  const home = (people.length ? people : fallbackIds).map((id) => [id, daysOf(id)]);
  return { period_days: periodDays, home: Object.fromEntries(home) };
}
