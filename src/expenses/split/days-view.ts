import { todayStr } from '@/money/dates';
import { inclusiveDays } from '@/money/days-away';
import { byDaysEditDays } from '@/money/days-home';
import { daysAhead } from './service-period';
import type { Presence, SplitContext } from './split-context';
import type { ExpenseSplits } from './use-expense-splits';

export const NOBODY_HOME = 'Nobody on this bill was home in its period, so there’s nothing to split by days.';

/** The days at home that a split by days goes by. */
export function daysView(
  { periodStart, periodEnd, daysHome, presenceFailed }: ExpenseSplits,
  { original, memberIds, inOrder, totalCents, kept }: SplitContext,
) {
  const periodDays = inclusiveDays(periodStart, periodEnd);
  const recorded =
    original?.split_mode === 'prorated' && original.split_days?.home
      ? original.split_days.period_days === periodDays
      : false;

  /** Days at home of a saved bill: those saved with it, else those that the absences give. */
  function savedDays(presence: Presence | null) {
    if (!original || !(recorded || presence)) return null;
    const { home } = byDaysEditDays(original, periodDays, presence ?? new Map(), memberIds);
    return Object.fromEntries(Object.entries(home).filter(([id]) => !kept.has(id)));
  }
  const nobodyHomeIn = (presence: Presence) => !memberIds.some((id) => (presence.get(id) ?? periodDays) > 0);

  const editHome = savedDays(daysHome);
  const known = original ? editHome !== null : daysHome !== null;
  const daysOf = (id: string): number | null => {
    if (original) return editHome && (editHome[id] ?? 0);
    return daysHome && (daysHome.get(id) ?? periodDays);
  };
  const nobodyHome = editHome
    ? !Object.values(editHome).some((days) => days > 0)
    : !original && daysHome !== null && nobodyHomeIn(daysHome);

  function problem(): string | null {
    if (presenceFailed) return 'Couldn’t load who was away. Check your connection.';
    if (nobodyHome) return NOBODY_HOME;
    return !known && totalCents > 0 ? 'Working out days home…' : null;
  }
  return {
    periodDays,
    periodAhead: daysAhead(periodStart, periodEnd, todayStr()),
    known,
    /** The bill keeps the days that were saved with it, whatever has been noted since. */
    recorded,
    daysOf,
    dayIds: editHome ? inOrder(Object.keys(editHome)) : memberIds,
    savedDays,
    nobodyHomeIn,
    problem: problem(),
  };
}
