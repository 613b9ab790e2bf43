/*
 * Gathers what an expense's page needs and sums up its loading in one phase. The expense and its
 * history load by id, while the group, the presence and the photo's address follow from the
 * expense once it is there. A change seen in a newly loaded expense also refreshes the history.
 */
import { useEffect, useRef } from 'react';
import { firstUnready, type LoadPhase, loadPhase } from '@/core/data/load-phase';
import { useFocusData } from '@/core/data/use-focus-data';
import { useKeptRecord } from '@/core/data/use-kept-record';
import { fetchPresence } from '@/core/expenses/presence';
import { signReceiptPhotos } from '@/core/photos/receipt-addresses';
import { useSignedAddresses } from '@/core/photos/signed-addresses';
import { useSession } from '@/core/session/session-provider';
import { billingPeriod } from './days-home';
import { type ExpenseDetail, fetchExpense, fetchExpenseHistory } from './expense-data';
import { expensePeople } from './people';
import { useExpenseGroup } from './use-expense-group';

/** One expense with its group, its history and its photo. */
export function useExpenseDetail(id: string | null) {
  const viewerId = useSession().session?.user.id ?? null;
  const loader = useFocusData(async () => (id ? fetchExpense(id) : null), [id]);
  const history = useFocusData(async () => (id ? fetchExpenseHistory(id) : []), [id]);
  // The rest of the hook reads this record, except for the history, which follows what the loader
  // itself brings.
  const { record: expense, isKept, keep: keepShown } = useKeptRecord(loader.data);
  const { group, members, isTrip, phase: groupPhase, refresh } = useExpenseGroup(expense);
  useHistoryBesideExpense(loader.data, history.refresh);
  const photos = useSignedAddresses(signReceiptPhotos, [expense?.receipt_path]);

  const period = expense && billingPeriod(expense);
  // Presence needs both the group and a period, and is null until then. The period's dates are
  // listed rather than the object, so a new object with the same dates is no change.
  const presence = useFocusData(
    async () => (group && period ? fetchPresence(group.id, period.start, period.end) : null),
    [group?.id, id, period?.start, period?.end],
  );

  const phase: LoadPhase = firstUnready(
    loadPhase({ found: expense !== null, loading: loader.loading, error: loader.error }),
    groupPhase,
  );
  return {
    phase,
    error: loader.error,
    expense,
    group,
    members,
    isTrip,
    people: expensePeople(members, viewerId, isTrip),
    history: history.data ?? NO_HISTORY,
    presence: presence.data,
    photoUrl: photos.get(expense?.receipt_path ?? '') ?? null,
    // This one refreshes the expense and the group side by side; reloadAll takes the expense and
    // then the history, and leaves the group alone.
    reload: async () => void (await Promise.all([loader.refresh(), refresh()])),
    async reloadAll(): Promise<void> {
      await loader.refresh();
      await history.refresh();
    },
    isKept,
    keepShown,
  };
}

/**
 * For code that runs once both are loaded; whoever passes the detail on has to rule out the nulls
 * first.
 */
export type LoadedExpense = Omit<ReturnType<typeof useExpenseDetail>, 'expense' | 'group'> & {
  expense: ExpenseDetail;
  group: NonNullable<ReturnType<typeof useExpenseDetail>['group']>;
};

/**
 * One shared array, so the history keeps its identity between renders while nothing is loaded.
 */
const NO_HISTORY: Awaited<ReturnType<typeof fetchExpenseHistory>> = [];

/** The history follows changes that arrive with the expense. */
function useHistoryBesideExpense(expense: ExpenseDetail | null, refresh: () => Promise<void>): void {
  const seen = useRef<string | null>(null);
  // Two edits, no photo and an amount of 40 give "id|2||40". Only these parts count: a new
  // description alone leaves the key as it was.
  const key =
    expense &&
    [expense.id, expense.expense_edits.length, expense.receipt_path ?? '', expense.amount].join('|');
  useEffect(() => {
    if (!key || key === seen.current) return;
    // The first expense only sets the mark, as the history is already loading by itself.
    const first = seen.current === null;
    seen.current = key;
    if (!first) void refresh();
  }, [key, refresh]);
}
