/** Reading a saved split among ledger friends, by its owner or by somebody who shares it. */
import { toCents } from './money';
import type {
  FriendSplitItemRecord,
  FriendSplitRecord,
  FriendSplitShareRecord,
  LedgerEntryRecord,
  LedgerFriendRecord,
} from './records';

type Split = Pick<
  FriendSplitRecord,
  'id' | 'owner_id' | 'total' | 'extra' | 'my_share' | 'split_mode' | 'paid_by_friend_id'
>;
type Entry = Pick<LedgerEntryRecord, 'split_id' | 'kind' | 'friend_id' | 'amount'>;
type Friend = Pick<LedgerFriendRecord, 'id' | 'name'>;

export type FriendSplitOwner = { friendId: string | null; userId: string | null; name: string };

export type FriendSplitItem = {
  name: string;
  cents: number;
  /** Nobody means that everyone shares it. */
  owners: FriendSplitOwner[];
  /** One count per owner. */
  units: number[] | null;
  quantity: number | null;
  unitPrice: number | null;
  unit: string | null;
};

export type FriendSplitShare = FriendSplitOwner & {
  avatarUrl: string | null;
  cents: number;
  paid: boolean;
  weight: number | null;
};

export type FriendSplitDetail = {
  totalCents: number;
  /** The split's owner paid. */
  iPaid: boolean;
  mode: NonNullable<FriendSplitRecord['split_mode']>;
  /** False for an old split, rebuilt from the ledger entries that it made. */
  fromShares: boolean;
  items: FriendSplitItem[];
  /** Added on top of the items. */
  extraCents: number;
  /** Whoever paid comes first. */
  shares: FriendSplitShare[];
  missingCents: number;
};

/** The line of an itemised split that holds what its other lines leave of the bill. */
export const REST_LINE = 'Rest of the bill';

const UNKNOWN_NAME = 'Someone';

/** What a saved split adds to each friend's ledger; the owner's own row has no friend id. */
export function splitLedgerEffect(
  friendIds: readonly (string | null)[],
  cents: readonly number[],
): Map<string, number> {
  const effect = new Map<string, number>();
  friendIds.forEach((id, row) => {
    const share = cents[row] ?? 0;
    if (id !== null && share > 0) effect.set(id, share);
  });
  return effect;
}

export function readSplit(
  split: Split,
  entries: readonly Entry[],
  friends: readonly Friend[],
  shareRows: readonly FriendSplitShareRecord[] = [],
  itemRows: readonly FriendSplitItemRecord[] = [],
  viewer: string = split.owner_id,
  /** As the viewer knows them; for a payer without a share of their own. */
  ownerName: string | null = null,
): FriendSplitDetail {
  const rows = shareRows.filter((row) => row.split_id === split.id);
  const friendName = (id: string) => friends.find((friend) => friend.id === id)?.name ?? UNKNOWN_NAME;
  const reading =
    rows.length > 0
      ? readShares(split, rows, itemRows, friendName, viewer, ownerName)
      : rebuildFromEntries(
          split,
          entries.filter((entry) => entry.split_id === split.id),
          friendName,
        );
  const totalCents = toCents(split.total);
  return {
    ...reading,
    totalCents,
    mode: split.split_mode ?? 'equal',
    shares: [
      ...reading.shares.filter((share) => share.paid),
      ...reading.shares.filter((share) => !share.paid),
    ],
    missingCents: reading.shares.reduce((left, share) => left - share.cents, totalCents),
  };
}

type Reading = Pick<FriendSplitDetail, 'iPaid' | 'fromShares' | 'items' | 'extraCents' | 'shares'>;

function readShares(
  split: Split,
  rows: readonly FriendSplitShareRecord[],
  itemRows: readonly FriendSplitItemRecord[],
  friendName: (id: string) => string,
  viewer: string,
  ownerName: string | null,
): Reading {
  const ownerViews = viewer === split.owner_id;
  const nameOf = (row: FriendSplitShareRecord) => {
    const own = row.user_id ? row.user_id === viewer : ownerViews && !row.friend_id;
    if (own) return 'You';
    if (!ownerViews) return row.display_name || UNKNOWN_NAME;
    if (!row.friend_id) return 'You';
    // A friend who was removed is known by the bill alone.
    const name = friendName(row.friend_id);
    return name === UNKNOWN_NAME ? row.display_name || name : name;
  };

  const payerId = split.paid_by_friend_id;
  const shares = rows.map((row) => ({
    friendId: row.friend_id,
    userId: row.user_id,
    avatarUrl: row.avatar_url ?? null,
    name: nameOf(row),
    cents: toCents(row.amount),
    paid: row.friend_id === payerId,
    weight: row.weight ?? null,
  }));
  if (!shares.some((share) => share.paid)) {
    const owner = ownerViews ? 'You' : (ownerName ?? UNKNOWN_NAME);
    const name = payerId ? friendName(payerId) : owner;
    shares.push({ ...NO_ACCOUNT, friendId: payerId, name, cents: 0, paid: true });
  }

  const byAccount = (userId: string): FriendSplitOwner => {
    const row = rows.find((share) => share.user_id === userId);
    return { friendId: row?.friend_id ?? null, userId, name: row ? nameOf(row) : UNKNOWN_NAME };
  };
  // Only the owner can read the rows of their ledger; to everybody else the shares tell the names.
  const nameByFriendRow = (id: string) => {
    const name = friendName(id);
    const row = name === UNKNOWN_NAME && rows.find((share) => share.friend_id === id);
    return row ? nameOf(row) : name;
  };
  const ownersOf = (item: FriendSplitItemRecord): FriendSplitOwner[] => {
    const owner = { ...byAccount(split.owner_id), friendId: null };
    const others = item.user_ids?.length
      ? item.user_ids.map(byAccount)
      : item.friend_ids.map((id) => ({ friendId: id, userId: null, name: nameByFriendRow(id) }));
    return item.for_owner ? [{ ...owner, name: ownerViews ? 'You' : owner.name }, ...others] : others;
  };
  const items = itemRows
    .filter((item) => item.split_id === split.id)
    .sort((a, b) => a.position - b.position)
    .map((item) => {
      const owners = ownersOf(item);
      return {
        name: item.name,
        cents: toCents(item.price),
        owners,
        units: usableUnits(item, owners.length),
        quantity: numberOrNull(item.quantity),
        unitPrice: numberOrNull(item.unit_price),
        unit: item.unit ?? null,
      };
    });

  return { iPaid: payerId === null, fromShares: true, items, extraCents: toCents(split.extra), shares };
}

/** Splits saved before shares were kept: the owner's share stands in the split, the others' in the ledgers. */
function rebuildFromEntries(
  split: Split,
  entries: readonly Entry[],
  friendName: (id: string) => string,
): Reading {
  const iPaid = entries.every((entry) => entry.kind !== 'i_owe');
  const ownCents = toCents(split.my_share);
  const owner = { ...NO_ACCOUNT, friendId: null, name: 'You', cents: ownCents, paid: iPaid };
  const others = entries.map((entry, index) => {
    const paid = !iPaid && index === 0;
    // The owner owes the payer only the owner's own share, so the entry does not tell the payer's.
    const cents = paid ? toCents(split.total) - ownCents : toCents(entry.amount);
    return { ...NO_ACCOUNT, friendId: entry.friend_id, name: friendName(entry.friend_id), cents, paid };
  });
  return { iPaid, fromShares: false, items: [], extraCents: 0, shares: [owner, ...others] };
}

const NO_ACCOUNT = { userId: null, avatarUrl: null, weight: null };

/** The counts are kept per account or per friend row; they are of use only when none of the owners is missing. */
function usableUnits(item: FriendSplitItemRecord, owners: number): number[] | null {
  const accounts = item.user_ids?.length ?? 0;
  const complete = accounts === 0 || accounts === item.friend_ids.length;
  return item.user_units?.length === owners && complete ? [...item.user_units] : null;
}

function numberOrNull(value: number | string | null | undefined): number | null {
  return value == null ? null : Number(value);
}
