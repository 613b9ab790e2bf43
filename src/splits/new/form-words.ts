/*
 * Puts the state of a split form into short phrases: a summary of the split, a detail under the
 * chosen method and a line for removed friends. The functions read the form and the computed cents
 * and change nothing. The summary and the detail share the two counting helpers at the end, so
 * their numbers agree.
 */
import { andList } from '@/core/expenses/change-rules';
import { sumOf } from '@/money/kept-shares';
import { formatCents } from '@/money/money';
import type { NameOf } from '@/money/person-labels';
import { splitSummary } from '@/money/split-words';
import { plural } from '@/money/text';
import type { FriendSplitInput, FriendSplitResult } from '../engine/friend-split';
import { ME, type SplitDraft } from './split-draft';

type Form = Pick<FriendSplitInput, 'method' | 'table' | 'outIds' | 'weights' | 'totalCents'> & {
  result: Pick<FriendSplitResult, 'cents'>;
};

/** How the bill is split, in short. */
export function summaryOf(form: Form): string {
  const { method, table, totalCents, result } = form;
  // With a total of zero nobody has cents yet, so the whole table counts as paying; after that,
  // whoever has an entry in the result.
  const paying = totalCents === 0 ? table.length : (result.cents?.size ?? 0);
  const people = method === 'equal' ? tickedIn(form) : paying;
  return splitSummary({ method, people, shares: sharesOf(form) });
}

/** What stands under the way of splitting; null when there is nothing to add. */
export function detailOf(form: Form, nameOf: NameOf): string | null {
  const { method, table, result } = form;
  switch (method) {
    case 'equal':
      return `${tickedIn(form)} of ${plural(table.length, 'person', 'people')}`;
    case 'shares': {
      const shares = sharesOf(form);
      const cents = sumOf(result.cents ?? new Map());
      // 900 cents over 3 shares adds "$3.00 each", while 1000 over 3 leaves a remainder and adds
      // nothing. With zero shares the remainder is NaN, so nothing is divided by zero.
      const isEven = cents > 0 && cents % shares === 0;
      const each = isEven ? ` · ${formatCents(cents / shares)} each` : '';
      return plural(shares, 'share') + each;
    }
    case 'items': {
      // Without a result nobody is named as left out, and the detail stays null.
      const without = result.cents ? table.filter((key) => !result.cents?.has(key)) : [];
      const [first] = without;
      if (first === undefined) return null;
      if (without.length > 1) return `${without.length} people aren’t in any item`;
      return first === ME ? 'You aren’t in any item' : `${nameOf(first)} isn’t in any item`;
    }
    default:
      return null;
  }
}

/** What friends keep who have been removed since. */
export function keptLineOf({ removed }: Pick<SplitDraft, 'removed'>, nameOf: NameOf): string | null {
  if (!removed.length) return null;
  const cents = removed.reduce((sum, friend) => sum + friend.cents, 0);
  const keep = removed.length === 1 ? 'was removed and keeps' : 'were removed and keep';
  return `${andList(removed.map(({ key }) => nameOf(key)))} ${keep} ${formatCents(cents)}`;
}

/**
 * Counts from the table, so an id in outIds that is not at the table doesn't lower the number.
 */
const tickedIn = ({ table, outIds }: Form) => table.filter((key) => !outIds.includes(key)).length;

/**
 * A missing weight is one share and a negative one is none: weights { a: 2 } for a, b and c make 2
 * + 1 + 1 = 4.
 */
const sharesOf = ({ table, weights }: Form) =>
  table.reduce((sum, key) => sum + Math.max(0, weights[key] ?? 1), 0);
