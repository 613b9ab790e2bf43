import type { ExpenseChangeMode, ExpenseRecord, GroupMemberRecord, GroupSettings } from '@/core/records';
import { listed } from '@/money/text';
import type { IconName } from '@/ui/icons/icon';

const DEFAULT_EXPENSE_CHANGE_MODE: ExpenseChangeMode = 'ask';

/** The choices of a group, as its settings list them. */
export const EXPENSE_CHANGE_MODES: {
  key: ExpenseChangeMode;
  title: string;
  caption: string;
  icon: IconName;
}[] = [
  {
    key: 'ask',
    title: 'Ask first',
    caption: 'Others ask, owners approve',
    icon: 'person-question-outline',
  },
  {
    key: 'anyone',
    title: 'Anyone can change it',
    caption: 'Everyone changes it directly',
    icon: 'people-outline',
  },
  {
    key: 'owners',
    title: 'Only whoever added or paid',
    caption: 'Others can only comment',
    icon: 'person-lock-outline',
  },
];

/** "owner" also answers requests, "direct" changes at once, "request" asks first, "none" may only comment. */
export type ExpenseAccess = 'owner' | 'direct' | 'request' | 'none';

type Owned = Pick<ExpenseRecord, 'created_by' | 'paid_by'>;
type Open = Pick<ExpenseRecord, 'settlement_id'>;
type Member = Pick<GroupMemberRecord, 'user_id' | 'role' | 'left_at'> & {
  profile: Pick<NonNullable<GroupMemberRecord['profile']>, 'is_placeholder' | 'merged_into'> | null;
};

export function expenseChangeMode(settings: GroupSettings | null | undefined): ExpenseChangeMode {
  const chosen = EXPENSE_CHANGE_MODES.find(({ key }) => key === settings?.expense_changes);
  return chosen?.key ?? DEFAULT_EXPENSE_CHANGE_MODE;
}

const isActive = (members: readonly Member[], userId: string) =>
  members.some((member) => member.user_id === userId && !member.left_at);

/** Who decides about an expense: whoever added or paid it, and the admins when neither is there any more. */
export function expenseApprovers(expense: Owned, members: readonly Member[]): string[] {
  const present = members.filter(
    ({ left_at, profile }) => !left_at && !(profile?.is_placeholder && !profile.merged_into),
  );
  const idsOf = (some: readonly Member[]) => [...new Set(some.map(({ user_id }) => user_id))];
  const ids = idsOf(present);
  const named = [...new Set([expense.created_by, expense.paid_by])];
  const owners = named.filter((id) => ids.includes(id));
  // Whom nobody here knows has joined since the members were read, and has not left.
  const known = idsOf(members);
  if (owners.length || !named.every((id) => known.includes(id))) return owners;
  return idsOf(present.filter(({ role }) => role === 'admin'));
}

export function expenseAccess(
  expense: Owned & Open,
  userId: string | null | undefined,
  members: readonly Member[],
  mode: ExpenseChangeMode,
): ExpenseAccess {
  if (!canChangeCategory(expense, userId, members)) return 'none';
  if (expenseApprovers(expense, members).includes(userId!)) return 'owner';
  if (mode === 'anyone') return 'direct';
  return mode === 'ask' ? 'request' : 'none';
}

export const canChangeDirectly = (access: ExpenseAccess) => access === 'owner' || access === 'direct';

/** Any active member, whatever the mode, until the expense is settled. */
export const canChangeCategory = (
  expense: Open,
  userId: string | null | undefined,
  members: readonly Member[],
): boolean => Boolean(userId) && !expense.settlement_id && isActive(members, userId!);

export const orList = (names: readonly string[]) => listed(names, 'or') || 'nobody';
export const andList = (names: readonly string[]) => listed(names, 'and') || 'nobody';
