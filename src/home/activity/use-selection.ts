import { useMemo, useState } from 'react';
import { deleteExpenses, restoreExpenses } from '@/core/expenses/delete-expenses';
import type { ExpenseRecord, GroupMemberRecord, GroupRecord } from '@/core/records';
import { type ExpenseItemContext, expenseItem } from '@/money/activity-item';
import { evenShareOf } from '@/money/even-share';
import { toCents } from '@/money/money';
import { hapticSelect, hapticToggle } from '@/platform/haptics';
import { useConfirm } from '@/shell/confirm';
import { resolveConfirm } from '@/ui/confirm';
import { undoStore } from '@/ui/toasts';
import { deletableOf, toggled, withAllToggled } from './selection';

type SelectionInput = {
  house: GroupRecord;
  userId: string;
  members: readonly GroupMemberRecord[];
  /** All open expenses that are loaded, and those of them that show. */
  open: readonly ExpenseRecord[];
  shownOpen: readonly ExpenseRecord[];
  /** How an expense reads on the card of the question. */
  context: ExpenseItemContext;
  reload: () => Promise<void>;
};

const NOBODY: ReadonlySet<string> = new Set();

export type Selection = ReturnType<typeof useSelection>;

/** Choosing open expenses to delete them together. */
export function useSelection({ house, userId, members, open, shownOpen, context, reload }: SelectionInput) {
  const confirm = useConfirm();
  const [ids, setIds] = useState<ReadonlySet<string> | null>(null);
  // Settled or deleted meanwhile: with nothing left to choose, the way out of choosing is gone too.
  if (ids && !open.length) setIds(null);
  const selecting = ids !== null;
  const { deletable, barred, hint } = useMemo(
    () =>
      selecting
        ? deletableOf(open, { userId, members, house })
        : { deletable: NOBODY, barred: NOBODY, hint: null },
    [selecting, open, userId, members, house],
  );
  const picked = useMemo(
    () => (ids ? open.filter(({ id }) => ids.has(id) && deletable.has(id)) : []),
    [ids, open, deletable],
  );
  const selectable = useMemo(
    () => shownOpen.flatMap(({ id }) => (deletable.has(id) ? [id] : [])),
    [shownOpen, deletable],
  );

  return {
    /** Null while not selecting. */
    ids,
    barred,
    hint,
    count: picked.length,
    cents: picked.reduce((sum, { amount }) => sum + toCents(amount), 0),
    canSelectAll: selectable.length > 0,
    allSelected: selectable.length > 0 && selectable.every((id) => ids?.has(id)),

    /** Begins with this expense, if the user may delete it. */
    startSelecting(id?: string): void {
      hapticToggle();
      const own = id && deletableOf(open, { userId, members, house }).deletable.has(id);
      setIds(new Set(own ? [id] : []));
    },
    stop: () => setIds(null),
    toggleSelected(id: string): void {
      if (!ids || !deletable.has(id)) return;
      hapticSelect();
      setIds(toggled(ids, id));
    },
    toggleAllVisible(): void {
      hapticSelect();
      setIds((known) => known && withAllToggled(known, selectable));
    },

    async deletePicked(): Promise<void> {
      const [first] = picked;
      if (!first) return;
      const count = picked.length;
      const id = count === 1 ? 'expense.delete' : 'expense.deleteMany';
      const card = { kind: 'item' as const, item: expenseItem(first, context), more: count - 1 };
      const amount = count === 1 ? evenShareOf(first.expense_splits, context.currency) : null;
      const yes = await confirm(
        id,
        { card, count, amount: amount ?? undefined },
        {
          run: async () => {
            try {
              await deleteExpenses(picked);
            } finally {
              await reload(); // a refusal too says that the list is old
            }
          },
        },
      );
      if (!yes) return;
      setIds(null);
      undoStore.show(resolveConfirm(id, { count }).toast ?? 'Deleted', () =>
        restoreExpenses(picked.map((expense) => expense.id)),
      );
    },
  };
}
