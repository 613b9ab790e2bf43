import { allRows } from '@/core/backend/all-rows';
import { lookUp } from '@/core/backend/ask';
import { supabase } from '@/core/backend/client';
import type { ExpenseRecord } from '@/core/records';
import { dateStr, todayStr } from '@/money/dates';
import { periodStartAfter } from '@/money/settle-periods';

/** How many expenses the Activity tab shows at a time. */
export const OPEN_PAGE = 50;
const HOME_ROWS = 5;

const WITH_ALL = '*, expense_splits(user_id, amount), expense_items(name)';
const FOR_LISTS =
  'id, house_id, amount, category, description, expense_date, paid_by, created_by, created_at, settlement_id, split_mode';
export const WITH_VENDOR = `${FOR_LISTS}, vendor` as const;

export type OpenPeriodSummary = {
  /** In currency units. */
  total: number;
  count: number;
  /** The period's first day; null while nothing was ever logged. */
  since: string | null;
};

const localDay = (moment: string | null | undefined) => (moment ? dateStr(new Date(moment)) : null);

/** The day after the last settle-up; null when there was none, or it cannot be read. */
export async function fetchPeriodStart(houseId: string): Promise<string | null> {
  const { data } = await supabase
    .from('settlements')
    .select('end_date')
    .eq('house_id', houseId)
    .not('end_date', 'is', null)
    .order('end_date', { ascending: false })
    .limit(1)
    .maybeSingle();
  return periodStartAfter(data?.end_date ?? null, todayStr());
}

export async function fetchOpenPeriodSummary(houseId: string): Promise<OpenPeriodSummary> {
  const [rows, start] = await Promise.all([
    lookUp('open_period_summary', { p_house_id: houseId }),
    fetchPeriodStart(houseId),
  ]);
  const row = rows[0];
  return {
    total: Number(row?.total ?? 0),
    count: row?.expense_count ?? 0,
    since: start ?? localDay(row?.first_created_at),
  };
}

const openExpenses = <Columns extends string>(houseId: string, columns: Columns) =>
  supabase
    .from('expenses')
    .select(columns)
    .eq('house_id', houseId)
    .is('settlement_id', null)
    .order('expense_date', { ascending: false })
    .order('created_at', { ascending: false })
    .order('id', { ascending: false });

/** The newest open expenses, for the Home tab. */
export async function fetchHomeExpenses(
  houseId: string,
): Promise<OpenPeriodSummary & { expenses: ExpenseRecord[] }> {
  const [{ data }, summary] = await Promise.all([
    openExpenses(houseId, FOR_LISTS).limit(HOME_ROWS).throwOnError(),
    fetchOpenPeriodSummary(houseId),
  ]);
  return { expenses: data, ...summary };
}

export async function fetchOpenPeriodFirst(
  houseId: string,
  size = OPEN_PAGE,
): Promise<OpenPeriodSummary & { expenses: ExpenseRecord[] }> {
  const [expenses, summary] = await Promise.all([
    fetchOpenExpensesAfter(houseId, null, size),
    fetchOpenPeriodSummary(houseId),
  ]);
  return { expenses, ...summary };
}

type Place = Pick<ExpenseRecord, 'id' | 'expense_date' | 'created_at'>;

/**
 * The open expenses that follow one of them, or all; at most so many. Counting from the top instead would leave some
 * out when others were deleted meanwhile.
 */
export const fetchOpenExpensesAfter = (
  houseId: string,
  last: Place | null,
  size?: number,
): Promise<ExpenseRecord[]> =>
  allRows(
    (from, to) => {
      const expenses = openExpenses(houseId, WITH_ALL).range(from, to);
      return (last ? expenses.or(olderThan(last)) : expenses).throwOnError();
    },
    0,
    size,
  );

const olderThan = ({ id, expense_date: day, created_at: moment }: Place) =>
  `expense_date.lt.${day},and(expense_date.eq.${day},or(created_at.lt."${moment}",and(created_at.eq."${moment}",id.lt.${id})))`;

/** The whole open period. `brief` leaves out shares and receipt lines, which are most of a long one. */
export async function fetchUnsettledExpenses(
  houseId: string,
  { brief = false } = {},
): Promise<{ expenses: ExpenseRecord[]; since: string | null }> {
  const [expenses, start] = await Promise.all([
    allRows<ExpenseRecord>((from, to) =>
      brief
        ? openExpenses(houseId, WITH_VENDOR).range(from, to).throwOnError()
        : openExpenses(houseId, WITH_ALL).range(from, to).throwOnError(),
    ),
    fetchPeriodStart(houseId),
  ]);
  const [first] = expenses.map(({ created_at }) => created_at).sort();
  return { expenses, since: start ?? localDay(first) };
}
