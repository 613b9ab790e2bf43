/*
 * Merges group expenses, ledger entries and friend splits into one list of uniform rows, newest
 * first. Each source has its own converter, which brings amounts to cents, picks a title and a
 * link and works out the viewer's share. Names are shortened against the others in the same set
 * before the rows are built, so the converters get ready labels. Sorting and cutting come last,
 * over all sources together, and separators follow from the final positions.
 */
import type { ActivityRow } from '@/money/activity-item';
import { describeEntry, type LedgerLine, ledgerLines } from '@/money/friend-ledger';
import { toCents } from '@/money/money';
import { nameOnTrip, personLabel, shortNames } from '@/money/person-labels';
import { textOrder } from '@/money/text';
import {
  ACTIVITY_LIMIT,
  type ActivitySources,
  type LedgerFriend,
  type RecentExpense,
  type RecentSplit,
} from './recent-sources';

/**
 * The separator depends on the place in the final list, so the converters can't know it.
 */
type Row = Omit<ActivityRow, 'separator'>;

const FRIENDS_CURRENCY = 'AUD';
/**
 * Spread first into rows that are no expenses, so these fields exist on every row and the row's
 * own values follow.
 */
const NO_EXPENSE = { category: null, vendor: null, splitMode: null, payer: null, settled: false };

/** The newest expenses, IOUs, payments and friend splits in one list. */
export function activityRows({
  viewerId,
  houseId,
  expenses,
  entries,
  splits,
  friends,
  limit = ACTIVITY_LIMIT,
}: ActivitySources & { viewerId: string; houseId: string | null; limit?: number }): ActivityRow[] {
  // The names of ledger lines come from the viewer's own friends, while the ledger gets the full
  // list.
  const own = friends.filter((friend) => friend.owner_id === viewerId);
  const names = shortNames(own);
  // Keyed by payer id, so somebody who paid several times is one person and isn't told apart from
  // themselves.
  const payers = new Map(expenses.map(({ paid_by: id, payer }) => [id, { id, name: payer?.name }]));
  const payerNames = shortNames([...payers.values()]);
  // Trip expenses always pass, house expenses just when they belong to the given house; with a
  // null house none of them do. Entries that carry a split_id are dropped, because the bill has
  // its own row from the splits.
  const rows = [
    ...expenses
      .filter(({ group, house_id }) => group.type === 'trip' || house_id === houseId)
      .map((expense) => expenseRow(expense, viewerId, payerNames)),
    ...ledgerLines(
      entries.filter(({ split_id }) => !split_id),
      friends,
      viewerId,
    ).map((line) => entryRow(line, names.get(line.friendId)!)),
    ...splits.map((split) => splitRow(split, viewerId, own)),
  ];
  // The limit counts all kinds together, so the cut must come after the sort. The first row gets
  // no separator, the others a hairline.
  return rows
    .sort(newestFirst)
    .slice(0, limit)
    .map((row, index) => ({ ...row, separator: index ? 'hairline' : null }));
}

function expenseRow(expense: RecentExpense, viewerId: string, names: ReadonlyMap<string, string>): Row {
  const { group, paid_by: payerId, payer } = expense;
  const cents = toCents(expense.amount);
  // Trips put names through nameOnTrip first; a missing or blank result becomes 'Someone'.
  const called = (name?: string | null) =>
    (group.type === 'trip' ? nameOnTrip(name) : name)?.trim() || 'Someone';
  return {
    id: `${group.type}:${expense.id}`,
    kind: group.type,
    title: expense.description,
    subtitle: group.name,
    cents,
    shareCents: shareOf(expense.my_share, cents),
    currency: group.currency,
    date: expense.expense_date,
    createdAt: expense.created_at,
    href: `/expense-view/${expense.id}${group.type === 'trip' ? `?group=${expense.house_id}` : ''}`,
    category: expense.category,
    vendor: expense.vendor ?? null,
    splitMode: expense.split_mode,
    payer: {
      id: payerId,
      name: called(payer?.name),
      label: personLabel(payerId, viewerId, () => called(names.get(payerId))),
      photoUrl: payer?.avatar_url ?? null,
      placeholder: payer?.is_placeholder ?? false,
    },
    settled: Boolean(expense.settlement_id),
  };
}

function entryRow({ entry, kind, friendId }: LedgerLine, name: string): Row {
  // The prefix in the id keeps rows from different tables apart, as the list uses ids for keys and
  // for breaking ties. The sign of the amount is dropped here.
  return {
    ...NO_EXPENSE,
    id: `iou:${entry.id}`,
    kind: 'iou',
    title: entry.note?.trim() || describeEntry(kind, name),
    subtitle: `With ${name}`,
    cents: Math.abs(toCents(entry.amount)),
    shareCents: null,
    currency: FRIENDS_CURRENCY,
    date: entry.occurred_on,
    createdAt: entry.created_at,
    href: `/friend/${friendId}`,
  };
}

function splitRow(split: RecentSplit, viewerId: string, friends: readonly LedgerFriend[]): Row {
  const cents = toCents(split.total);
  // The owner's share is stored on the split itself, anybody else's in the row with their user id.
  // For a bill of 30 where the viewer's row says 12, the result is 1200 of 3000 cents.
  const own =
    split.owner_id === viewerId
      ? split.my_share
      : split.shares.find(({ user_id }) => user_id === viewerId)?.amount;
  return {
    ...NO_EXPENSE,
    id: `split:${split.id}`,
    kind: 'split',
    title: split.description,
    subtitle: splitWith(split, viewerId, friends),
    cents,
    shareCents: shareOf(own, cents),
    currency: FRIENDS_CURRENCY,
    date: split.spent_on,
    createdAt: split.created_at,
    href: `/split/${split.id}`,
  };
}

/** Who else takes part: "With Ada & 2 others". */
function splitWith(
  { owner_id, shares }: Pick<RecentSplit, 'owner_id' | 'shares'>,
  viewerId: string,
  friends: readonly LedgerFriend[],
): string {
  const people = shares.flatMap(({ user_id, friend_id, display_name }) => {
    // The owner's row of a split names no friend.
    if (user_id === viewerId || (owner_id === viewerId && !friend_id)) return [];
    // Matches by friend id, or by linked user when the share carries a user id, which finds the
    // viewer's own friend in a bill that somebody else wrote down.
    const friend = friends.find(
      ({ id, linked_user_id }) => id === friend_id || (user_id && linked_user_id === user_id),
    );
    const name = display_name?.trim() || friend?.name;
    return name ? [{ id: friend?.id ?? user_id ?? friend_id ?? '', name }] : [];
  });
  // Told apart from everybody in the ledger, as the other rows are.
  const named = new Set(people.map(({ id }) => id));
  // Participants come first and are left out of the friends added after them, so nobody competes
  // with their own name.
  const names = shortNames([...people, ...friends.filter(({ id }) => !named.has(id))]);
  const [first, second] = people.map(({ id }) => names.get(id));
  if (!first) return 'Split';
  if (!second) return `With ${first}`;
  // Two people are both named; with three, the first is named and 3 - 1 = 2 become "others".
  return `With ${first} & ${people.length === 2 ? second : `${people.length - 1} others`}`;
}

/** Null when it is the whole amount, or when there is none. */
function shareOf(share: number | null | undefined, cents: number): number | null {
  // A share of 0 is kept, as just null and undefined count as none: 250 of 500 cents gives 250,
  // 500 of 500 gives null.
  const own = share == null ? null : toCents(share);
  return own === cents ? null : own;
}

function newestFirst(a: Row, b: Row): number {
  // Day first, then time of creation, both descending; the id settles ties so that the order
  // doesn't depend on the sources.
  return textOrder(b.date, a.date) || textOrder(b.createdAt, a.createdAt) || textOrder(a.id, b.id);
}
