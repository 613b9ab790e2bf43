import type { GroupBalances, MemberBalance } from '@/core/groups/balances';
import type { ExpenseRecord } from '@/core/records';
import { categoryInfo, type GroupType } from '@/money/categories';
import { spendByCategory } from '@/money/percentages';
import { textOrder } from '@/money/text';

/** What a period cost. */
export const totalSpentCents = (balances: GroupBalances) =>
  [...balances.values()].reduce((total, { paid_cents }) => total + paid_cents, 0);

/** Payments of a period that was reopened go on counting in it, and are listed once it is settled again. */
export const holdsPayments = (balances: GroupBalances) =>
  [...balances.values()].some(
    ({ paid_cents, share_cents, balance_cents }) => paid_cents - share_cents !== balance_cents,
  );

type PersonTotals = { userId: string; paidCents: number; shareCents: number; netCents: number };

/** Whoever paid the most comes first. */
export const perPersonTotals = (balances: GroupBalances): PersonTotals[] =>
  [...balances.values()]
    .map((balance: MemberBalance) => ({
      userId: balance.user_id,
      paidCents: balance.paid_cents,
      shareCents: balance.share_cents,
      netCents: balance.balance_cents,
    }))
    .sort((a, b) => b.paidCents - a.paidCents || textOrder(a.userId, b.userId));

/** Where the money went: the largest category first, with its part of the whole. */
export const perCategoryTotals = (
  expenses: readonly Pick<ExpenseRecord, 'amount' | 'category'>[],
  groupType: GroupType,
) => spendByCategory(expenses, (stored) => categoryInfo(stored, groupType).key);
