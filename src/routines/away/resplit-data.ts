import { allRows } from '@/core/backend/all-rows';
import { ask } from '@/core/backend/ask';
import { supabase } from '@/core/backend/client';
import { twice } from '@/core/backend/twice';
import { dataChanged } from '@/core/data/data-changed';
import { errorWords, worded } from '@/core/error-words';
import { notifyHouse } from '@/core/push/notify';
import type { ExpenseRecord } from '@/core/records';
import type { Row } from '@/database';
import { addDays } from '@/money/dates';
import { awayEndsOnOrAfter } from '@/money/days-away';
import {
  type AbsenceChange,
  type AbsenceRange,
  billsToResplit,
  RESPLIT_WINDOW_DAYS,
  type ResplitPlan,
} from '@/money/resplit-by-days';

type Search = { houseId: string; change: AbsenceChange; today: string };

/** The open bills whose shares a change of time away moves. */
export async function findResplits(search: Search): Promise<ResplitPlan[]> {
  const bills = await fetchBills(search);
  if (!bills.length) return [];
  const [absences, leftIds] = await Promise.all([
    fetchAbsencesAround(search.houseId, bills),
    fetchWhoLeft(search.houseId),
  ]);
  return billsToResplit(bills, absences, search.change, search.today, leftIds);
}

async function fetchBills({ houseId, change, today }: Search): Promise<ExpenseRecord[]> {
  const ranges = [change.before, change.after].filter((range) => range !== null);
  if (!ranges.length) return [];
  const from = ranges.map(({ away_start }) => away_start).sort()[0];
  const ends = ranges.map(({ away_end }) => away_end);
  const to = ends.includes(null) ? null : ends.sort().at(-1);
  return allRows<ExpenseRecord>((first, last) => {
    const bills = supabase
      .from('expenses')
      .select('*, expense_splits(user_id, amount)')
      .eq('house_id', houseId)
      .eq('split_mode', 'prorated')
      .is('settlement_id', null)
      .not('service_period_start', 'is', null)
      .gte('service_period_end', addDays(today, -RESPLIT_WINDOW_DAYS))
      .gte('service_period_end', from);
    return (to ? bills.lte('service_period_start', to) : bills).order('id').range(first, last).throwOnError();
  });
}

async function fetchWhoLeft(houseId: string): Promise<string[]> {
  const { data } = await supabase
    .from('house_members')
    .select('user_id')
    .eq('house_id', houseId)
    .not('left_at', 'is', null)
    .throwOnError();
  return data.map(({ user_id }) => user_id);
}

/** Everybody's time away in the periods of the bills. */
function fetchAbsencesAround(houseId: string, bills: readonly ExpenseRecord[]): Promise<AbsenceRange[]> {
  const first = bills.map(({ service_period_start }) => service_period_start ?? '').sort()[0] ?? '';
  const last = bills
    .map(({ service_period_end }) => service_period_end ?? '')
    .sort()
    .at(-1);
  return allRows<AbsenceRange>((from, to) =>
    supabase
      .from('absences')
      .select('user_id, away_start, away_end')
      .eq('house_id', houseId)
      .lte('away_start', last)
      .or(awayEndsOnOrAfter(first))
      .order('id')
      .range(from, to)
      .throwOnError(),
  );
}

const wordsFor = errorWords(
  {
    WE002: 'One of these bills has been settled, so it stays as it is.',
    WE004: 'One of these bills has been deleted.',
  },
  'That didn’t work. Try again.',
);

/** Splits the bills anew, all or none, by the days away that the backend holds. */
export async function applyResplits(expenseIds: readonly string[], subjectId: string): Promise<void> {
  if (!expenseIds.length) return;
  const change = { p_expense_ids: expenseIds, p_subject: subjectId, p_dry_run: false };
  await worded(
    twice(() => ask('resplit_by_days', change)),
    wordsFor,
  );
  notifyHouse({ event: 'expense.resplit', id: subjectId });
  dataChanged();
}

/** One re-split of a bill, as the backend keeps it: shares in cents, and days as on the bill. */
type ExpenseResplitRecord = Row<'expense_resplits'>;

/** How often a bill has been split anew, the oldest first; nothing when that can't be read. */
export async function fetchResplits(expenseId: string): Promise<ExpenseResplitRecord[]> {
  const { data } = await supabase
    .from('expense_resplits')
    .select('*')
    .eq('expense_id', expenseId)
    .order('resplit_at');
  return data ?? [];
}
