import { canChangeDirectly, expenseAccess, expenseChangeMode } from '@/core/expenses/change-rules';
import type { ExpenseRecord, GroupMemberRecord, GroupRecord } from '@/core/records';

const OWN_ONLY = 'Only expenses you added or paid for can be deleted here.';

/** Which open expenses the user may delete, and why not the others. */
export function deletableOf(
  open: readonly ExpenseRecord[],
  viewer: { userId: string; members: readonly GroupMemberRecord[]; house: Pick<GroupRecord, 'settings'> },
): { deletable: Set<string>; barred: Set<string>; hint: string | null } {
  const mode = expenseChangeMode(viewer.house.settings);
  const deletable = new Set<string>();
  const barred = new Set<string>();
  for (const expense of open) {
    const access = expenseAccess(expense, viewer.userId, viewer.members, mode);
    (canChangeDirectly(access) ? deletable : barred).add(expense.id);
  }
  const hint = mode === 'ask' ? `${OWN_ONLY} Open someone else’s to ask.` : OWN_ONLY;
  return { deletable, barred, hint: barred.size ? hint : null };
}

export function toggled(selected: ReadonlySet<string>, id: string): Set<string> {
  const next = new Set(selected);
  if (!next.delete(id)) next.add(id);
  return next;
}

/** With all of these, or without any when all are in already; the others stay as they are. */
export function withAllToggled(selected: ReadonlySet<string>, ids: readonly string[]): Set<string> {
  const next = new Set(selected);
  const all = ids.every((id) => selected.has(id));
  for (const id of ids) {
    if (all) next.delete(id);
    else next.add(id);
  }
  return next;
}
