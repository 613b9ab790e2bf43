/** A ledger between two people, from the viewer's side: positive cents mean that the friend owes the viewer. */
import { toCents } from './money';
import type { EntryKind, LedgerEntryRecord, LedgerFriendRecord } from './records';
import { textOrder } from './text';

export const ENTRY_SIGN: Readonly<Record<EntryKind, 1 | -1>> = {
  they_owe: 1,
  i_owe: -1,
  they_paid: -1,
  i_paid: 1,
};

/** Each kind as the other side sees it. */
export const MIRROR_KIND: Readonly<Record<EntryKind, EntryKind>> = {
  they_owe: 'i_owe',
  i_owe: 'they_owe',
  they_paid: 'i_paid',
  i_paid: 'they_paid',
};

export function asViewer(kind: EntryKind, mine: boolean): EntryKind {
  return mine ? kind : MIRROR_KIND[kind];
}

/** What an entry of this kind, as the viewer sees it, does to the balance. */
export function signedCents(kind: EntryKind, amount: number): number {
  return ENTRY_SIGN[kind] * toCents(amount);
}

type Entry = Pick<LedgerEntryRecord, 'owner_id' | 'friend_id' | 'kind' | 'amount'>;

export type LedgerLine<E extends Entry = LedgerEntryRecord> = {
  entry: E;
  /** The viewer's own row for the person. */
  friendId: string;
  kind: EntryKind;
  cents: number;
  mine: boolean;
};

/** The entries as the viewer sees them; those about nobody in the viewer's ledger are left out. */
export function ledgerLines<E extends Entry>(
  entries: readonly E[],
  friends: readonly Pick<LedgerFriendRecord, 'id' | 'owner_id' | 'linked_friend_id'>[],
  viewer: string,
): LedgerLine<E>[] {
  const ownRow = new Map<string, string>();
  const own = friends.filter((friend) => friend.owner_id === viewer);
  for (const friend of own) {
    if (friend.linked_friend_id) ownRow.set(friend.linked_friend_id, friend.id);
  }
  for (const friend of own) ownRow.set(friend.id, friend.id);
  return entries.flatMap((entry) => {
    const friendId = ownRow.get(entry.friend_id);
    if (!friendId) return [];
    const mine = entry.owner_id === viewer;
    const kind = asViewer(entry.kind, mine);
    return [{ entry, friendId, kind, cents: signedCents(kind, entry.amount), mine }];
  });
}

type Balanced = Pick<LedgerLine, 'friendId' | 'cents'>;

export function balancesByFriend(lines: readonly Balanced[]): Map<string, number> {
  const balances = new Map<string, number>();
  for (const { friendId, cents } of lines) balances.set(friendId, (balances.get(friendId) ?? 0) + cents);
  return balances;
}

type NetPosition = { owedToMeCents: number; iOweCents: number; netCents: number };

export function netPosition(lines: readonly Balanced[]): NetPosition {
  let owedToMeCents = 0;
  let iOweCents = 0;
  for (const cents of balancesByFriend(lines).values()) {
    if (cents > 0) owedToMeCents += cents;
    else iOweCents -= cents;
  }
  return { owedToMeCents, iOweCents, netCents: owedToMeCents - iOweCents };
}

/** Newest first. */
export function orderedLines<Line extends { entry: Pick<LedgerEntryRecord, 'occurred_on' | 'created_at'> }>(
  lines: readonly Line[],
): Line[] {
  return [...lines].sort(
    (a, b) =>
      textOrder(b.entry.occurred_on, a.entry.occurred_on) ||
      textOrder(b.entry.created_at, a.entry.created_at),
  );
}

/** `kind` as the viewer sees it. */
export function describeEntry(kind: EntryKind, name: string): string {
  switch (kind) {
    case 'they_owe':
      return `${name} borrowed`;
    case 'i_owe':
      return 'You borrowed';
    case 'they_paid':
      return `${name} paid you`;
    case 'i_paid':
      return `You paid ${name}`;
  }
}

/** The ledger was shared once and is private now. */
export function isUnlinked(friend: Pick<LedgerFriendRecord, 'linked_user_id' | 'unlinked_at'>): boolean {
  return !friend.linked_user_id && !!friend.unlinked_at;
}
