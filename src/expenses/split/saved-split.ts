/** Reads back how a saved expense was split; it keeps no more than the shares and what they were made of. */

import { daysInMonth } from '@/money/dates';
import { toCents } from '@/money/money';
import { exactShares, itemsToSplitInput, sharedPool } from '@/money/receipt-shares';
import { roundingOrder } from '@/money/rounding';
import { spreadSplit } from '@/money/split';
import type { SplitMethod } from '@/money/split-words';
import { twoDigits } from '@/money/text';
import type { StoredExpense } from '../stored-expense';
import type { Weights } from './share-weights';

export type SplitPrefill = {
  method: SplitMethod;
  /** Who is left out of an equal split. */
  outIds: string[];
  weights: Record<string, number>;
  amountsCents: Record<string, number> | null;
  /** Who shares what no line explains. */
  byItemShared: string[] | null;
};

type Split = Pick<StoredExpense, 'expense_splits'>;

export const storedSplit = ({ expense_splits }: Split): Map<string, number> =>
  new Map(expense_splits.map(({ user_id, amount }) => [user_id, toCents(amount)]));

export function splitPrefill(
  expense: StoredExpense,
  memberIds: readonly string[],
  /** Those of them who have joined since. */
  joinedSince: readonly string[] = [],
): SplitPrefill {
  const cents = storedSplit(expense);
  // When the amount had no cent for everybody, whoever got none was in all the same.
  const everybody = expense.split_mode === 'equal' && toCents(expense.amount) <= cents.size;
  const equal: SplitPrefill = {
    method: 'equal',
    outIds: everybody ? [] : memberIds.filter((id) => !cents.has(id)),
    weights: {},
    amountsCents: null,
    byItemShared: null,
  };
  switch (expense.split_mode) {
    case 'equal':
    case 'selected':
      return equal;
    case 'shares': {
      const saved = expense.split_weights ?? {};
      if (Object.keys(saved).length === 0) {
        const amounts = memberIds.map((id) => [id, cents.get(id) ?? 0]);
        return { ...equal, method: 'amounts', amountsCents: Object.fromEntries(amounts) };
      }
      // Changed while somebody was gone, the expense has their share but not their weight.
      const weightOf = (id: string) => saved[id] ?? (cents.has(id) ? 1 : 0);
      const weights = memberIds.map((id) => [id, Math.max(0, Math.trunc(weightOf(id)))]);
      return { ...equal, method: 'shares', weights: Object.fromEntries(weights) };
    }
    case 'custom':
      return {
        ...equal,
        method: 'items',
        byItemShared: expense.split_weights
          ? Object.keys(expense.split_weights)
          : itemSharers(expense, memberIds, joinedSince),
      };
    case 'prorated':
      return { ...equal, method: 'days' };
  }
}

type Receipt = Pick<StoredExpense, 'amount' | 'paid_by' | 'expense_items' | 'expense_splits'>;

/**
 * Of a few cents most people get none: everybody shared the rest when that explains the shares. Each line that doesn't
 * divide may add a part of a cent, to somebody else after a spot was taken over. Whoever has left keeps their share,
 * whatever has become of the lines.
 */
function itemSharers(expense: Receipt, memberIds: readonly string[], joinedSince: readonly string[]) {
  const cents = storedSplit(expense);
  const wereThere = memberIds.filter((id) => !joinedSince.includes(id));
  const everybody = [...new Set([...wereThere, ...cents.keys()])];
  const { own } = ownParts(expense, everybody);
  const rests = everybody
    .filter((id) => memberIds.includes(id))
    .map((id) => {
      const parts = own.get(id) ?? [];
      return {
        cents: parts.reduce((left, part) => left - part, cents.get(id) ?? 0),
        rounded: parts.filter((part) => !Number.isInteger(part)).length,
      };
    });
  const each = rests.reduce((sum, rest) => sum + rest.cents, 0) / rests.length;
  const isExplained = each <= 0 || rests.every((rest) => Math.abs(rest.cents - each) < 1 + rest.rounded);
  return isExplained ? everybody : derivedSharedIds(expense);
}

/** Who shared the rest of an itemised expense: those who pay more than their own lines can explain. */
export function derivedSharedIds(expense: Receipt): string[] {
  const cents = storedSplit(expense);
  const ids = [...cents.keys()];
  const { own, restCents } = ownParts(expense, ids);
  const most = (id: string) => (own.get(id) ?? []).reduce((sum, part) => sum + Math.ceil(part), 0);
  return restCents <= 0 ? ids : ids.filter((id) => cents.get(id)! > most(id));
}

/** Everybody's parts of their own lines when these share the rest, down to parts of a cent, and that rest. */
function ownParts({ amount, paid_by: payer, expense_items: items }: Receipt, sharers: readonly string[]) {
  const total = toCents(amount);
  const lines = itemsToSplitInput(items);
  const own = new Map<string, number[]>();
  const { parts, vouchers } = exactShares(total, lines, sharers, payer);
  for (const part of [...parts, vouchers]) {
    for (const [id, cents] of part) own.set(id, [...(own.get(id) ?? []), cents]);
  }
  return { own, restCents: sharedPool(total, lines) };
}

/** The days that a saved bill is for; without any of its own, the month of the expense. */
export function editPeriod({
  service_period_start,
  service_period_end,
  expense_date,
}: Pick<StoredExpense, 'service_period_start' | 'service_period_end' | 'expense_date'>) {
  const month = expense_date.slice(0, 7);
  return {
    start: service_period_start ?? `${month}-01`,
    end: service_period_end ?? `${month}-${twoDigits(daysInMonth(month))}`,
  };
}

/** Divides a saved bill anew by its days at home; null when nobody was home. */
export function editDaysSplit(
  totalCents: number,
  home: Readonly<Record<string, number>>,
  seed: string,
): Map<string, number> | null {
  const ids = Object.keys(home);
  const days = ids.map((id) => Math.max(0, Math.trunc(home[id] ?? 0)));
  const present = ids.filter((_, index) => days[index]! > 0);
  return present.length ? spreadSplit(totalCents, ids, days, roundingOrder(seed, present)) : null;
}

export const weightsKey = (ids: readonly string[], weights: Weights): string =>
  JSON.stringify([...ids].sort().map((id) => [id, weights[id] ?? 1]));

export const sameSet = (some: readonly string[], others: readonly string[]): boolean =>
  some.length === others.length && [...some].sort().join() === [...others].sort().join();

export const sameCents = (some: ReadonlyMap<string, number>, others: ReadonlyMap<string, number>): boolean =>
  [...some.keys(), ...others.keys()].every((id) => (some.get(id) ?? 0) === (others.get(id) ?? 0));
