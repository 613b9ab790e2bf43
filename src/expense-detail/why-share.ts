import { formatCents, toCents } from '@/money/money';
import { isMe } from '@/money/person-labels';
import { personBreakdown } from '@/money/receipt-shares';
import { type Cover, centsWord, type Part, roundingCover } from '@/money/rounding';
import type { ExpenseDetail } from './expense-data';

/** Explains a person's share where the way of splitting alone does not; empty where it does. */
export function whyShare(
  expense: ExpenseDetail,
  userId: string,
  { viewerId, currency }: { viewerId: string | null; currency: string },
): string {
  const parts = [itemNote(expense, userId, currency), roundingNote(expense, userId, viewerId)];
  return parts.filter(Boolean).join(' · ');
}

function itemNote(expense: ExpenseDetail, userId: string, currency: string): string {
  const { expense_items: items, expense_splits: splits, split_weights: weights } = expense;
  if (expense.split_mode !== 'custom' || !items.some((item) => item.is_personal)) return '';
  const shares = new Map(splits.map(({ user_id, amount }) => [user_id, toCents(amount)]));
  const { own, shared } = personBreakdown(
    shares,
    items,
    userId,
    expense.paid_by,
    weights ? Object.keys(weights) : undefined,
  );
  const lines = own.map(({ name, amount, owners, units, quantity }) => {
    const count = units && quantity ? `${units} of ${quantity} ` : '';
    const sharers = owners > 1 ? ` (split ${owners})` : '';
    return { cents: toCents(amount), words: `for ${count}${name.toLowerCase()}${sharers}` };
  });
  // What stands there adds up to the share. A cent for each line that was divided is rounding, and goes to the last of them.
  // Below nothing is what a large discount takes off the lines, or what somebody who has left pays of them.
  const rest = lines.reduce((left, { cents }) => left - cents, shares.get(userId) ?? 0);
  const divided = own.flatMap(({ owners, units }, index) => (owners > 1 || units ? [index] : []));
  if (Math.abs(toCents(shared)) > divided.length) {
    lines.splice(rest > 0 ? 0 : lines.length, 0, { cents: rest, words: 'shared' });
  } else {
    const last = lines[divided.at(-1) ?? -1];
    if (last) last.cents += rest;
  }
  return lines
    .map(({ cents, words }, index) => {
      const sign = cents < 0 ? '− ' : index > 0 ? '+ ' : '';
      return `${sign}${formatCents(Math.abs(cents), currency)} ${words}`;
    })
    .join(' ');
}

function roundingNote(expense: ExpenseDetail, userId: string, viewerId: string | null): string {
  const cover = coverOf(expense);
  const cents = cover?.find(({ id }) => id === userId)?.cents;
  if (!cover || !cents) return '';
  const verb = isMe(userId, viewerId) ? 'Includes' : 'Covers';
  return cover.length === 1
    ? `${verb} the ${centsWord(cents)} rounding`
    : `${verb} ${centsWord(cents)} of the rounding`;
}

/** Who pays the cents that don't divide evenly. */
function coverOf(expense: ExpenseDetail): Cover | null {
  const { amount, split_mode, split_weights, split_days, expense_splits } = expense;
  const parts = expense_splits.map((row): Part => ({ id: row.user_id, cents: toCents(row.amount) }));
  const total = toCents(amount);
  switch (split_mode) {
    case 'equal':
    case 'selected':
      return roundingCover(total, parts);
    case 'shares':
      return split_weights ? roundingCover(total, parts, split_weights) : null;
    case 'prorated': {
      const home = split_days?.home;
      if (!home) return null;
      const present = parts.filter(({ id }) => (home[id] ?? 0) > 0);
      return roundingCover(total, present, home);
    }
    case 'custom':
      return null;
  }
}
