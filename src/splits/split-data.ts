import { ask } from '@/core/backend/ask';
import { notedWhileSaving } from '@/core/backend/being-saved';
import { supabase } from '@/core/backend/client';
import { twice } from '@/core/backend/twice';
import { dataChanged } from '@/core/data/data-changed';
import { fetchProfilesById, type ProfileCard } from '@/core/people/profiles';
import { removePersonalPhotos, uploadPersonalPhoto } from '@/core/photos/personal-photos';
import { provesNothingChanged, WordedError } from '@/core/problems';
import { notifyHouse } from '@/core/push/notify';
import { track } from '@/core/statistics/usage-statistics';
import { type FriendSplitDetail, readSplit } from '@/money/friend-split';
import { toDollars } from '@/money/money';
import { fullNames } from '@/money/person-labels';
import type {
  FriendSplitItemRecord,
  FriendSplitRecord,
  FriendSplitShareRecord,
  LedgerEntryRecord,
  LedgerFriendRecord,
} from '@/money/records';

/** One bill with all that was stored of it. */
export type StoredSplit = {
  split: FriendSplitRecord;
  shares: FriendSplitShareRecord[];
  items: FriendSplitItemRecord[];
  /** What it made of the viewer's ledgers. */
  entries: LedgerEntryRecord[];
  /** The viewer's own people in it. */
  friends: LedgerFriendRecord[];
  /** Of an owner who has no share, as their friends know them. */
  ownerName: string | null;
  /** Those who are on Hovi, by account. */
  accounts: ReadonlyMap<string, ProfileCard>;
};

/** Null when it was undone, or is not for this user's eyes. */
export async function fetchSplit(id: string): Promise<StoredSplit | null> {
  const { data } = await supabase
    .from('personal_splits')
    .select('*, personal_split_shares(*), personal_split_items(*), personal_entries(*)')
    .eq('id', id)
    .order('id', { referencedTable: 'personal_split_shares' })
    .maybeSingle()
    .throwOnError();
  if (!data) return null;
  const {
    personal_split_shares: shares,
    personal_split_items: items,
    personal_entries: entries,
    ...split
  } = data;
  const ids = [...shares, ...entries].flatMap(({ friend_id }) => friend_id ?? []);
  const userIds = shares.flatMap(({ user_id }) => user_id ?? []);
  const [friends, accounts, ownerName] = await Promise.all([
    fetchFriendsById(ids),
    fetchProfilesById(userIds).catch(() => new Map()),
    shares.some(({ friend_id }) => !friend_id) ? null : fetchFriendName(split.owner_id),
  ]);
  return { split, shares, items, entries, friends, accounts, ownerName };
}

/** What the viewer calls an account; null for the viewer, and for somebody out of reach. */
async function fetchFriendName(userId: string): Promise<string | null> {
  const row = await supabase
    .from('personal_friends')
    .select('name')
    .eq('linked_user_id', userId)
    .limit(1)
    .maybeSingle();
  if (row.data) return row.data.name;
  const profiles = await fetchProfilesById([userId]).catch(() => null);
  return profiles?.get(userId)?.name ?? null;
}

async function fetchFriendsById(ids: string[]): Promise<LedgerFriendRecord[]> {
  if (!ids.length) return [];
  const { data } = await supabase
    .from('personal_friends')
    .select('*')
    .in('id', [...new Set(ids)])
    .throwOnError();
  return data;
}

/** The bill as this person sees it, with people of the same name told apart. */
export function readStoredSplit(stored: StoredSplit, viewerId?: string | null): FriendSplitDetail {
  const { split, entries, items, accounts, ownerName } = stored;
  const usernameOf = (userId: string | null) => accounts.get(userId ?? '')?.username;
  const friendNames = fullNames(
    stored.friends.map(({ id, name, linked_user_id }) => ({
      id,
      name,
      username: usernameOf(linked_user_id),
    })),
  );
  const shareNames = fullNames(
    stored.shares.map(({ user_id, display_name }, place) => ({
      id: String(place),
      name: display_name,
      username: display_name && usernameOf(user_id),
    })),
  );
  return readSplit(
    split,
    entries,
    stored.friends.map((friend) => ({ ...friend, name: friendNames.get(friend.id)! })),
    stored.shares.map((share, place) => ({ ...share, display_name: shareNames.get(String(place)) || null })),
    items,
    viewerId || split.owner_id,
    ownerName,
  );
}

export const splitCacheKey = (id: string) => `split:${id}`;

/** A new bill as it has just been stored, for its receipt: on a slow network that would wait for what is known here. */
export function justStored(
  id: string,
  userId: string,
  { description, totalCents, spentOn, mode, shares, items = [] }: SaveSplitInput,
  friends: LedgerFriendRecord[],
  accounts: StoredSplit['accounts'],
): StoredSplit {
  const created_at = new Date().toISOString();
  const own = shares.find(({ person }) => person === null);
  return {
    split: {
      id,
      owner_id: userId,
      description: description.trim(),
      total: toDollars(totalCents),
      my_share: toDollars(own?.cents ?? 0),
      extra: 0,
      spent_on: spentOn,
      split_mode: mode,
      paid_by_friend_id: null,
      photo_path: null,
      created_at,
    },
    shares: shares.map(({ person, cents, weight = null }) => ({
      split_id: id,
      friend_id: person,
      user_id: person ? null : userId,
      display_name: null,
      avatar_url: null,
      amount: toDollars(cents),
      weight,
      created_at,
    })),
    items: items.map((item, position) => ({
      ...itemArgs(item),
      split_id: id,
      position,
      user_ids: null,
    })),
    entries: [],
    friends,
    accounts,
    ownerName: null,
  };
}

/** A person of a split: a row of the user's ledger, or null for the user. */
type Person = string | null;

type SplitShareInput = { person: Person; cents: number; weight?: number };

type SplitItemInput = {
  name: string;
  cents: number;
  /** Nobody: everyone shares it. */
  owners: Person[];
  /** How many each owner takes. */
  units?: number[] | null;
  quantity?: number | null;
  unitPrice?: number | null;
  unit?: string | null;
};

export type SaveSplitInput = {
  /** The split that is changed; absent for a new one. */
  splitId?: string | null;
  /** Names a new split on the phone: sent again, it is not stored twice. */
  key?: string | null;
  description: string;
  totalCents: number;
  spentOn: string;
  mode: NonNullable<FriendSplitRecord['split_mode']>;
  shares: SplitShareInput[];
  items?: SplitItemInput[];
};

/** Stores a bill and what everybody owes for it; answers its id. */
export async function saveSplit(input: SaveSplitInput): Promise<string> {
  const save = () => ask('save_personal_split', splitArgs(input));
  const { key } = input;
  const id = await (key
    ? notedWhileSaving({ table: 'personal_splits', match: { client_key: key } }, () => twice(save))
    : save());
  dataChanged();
  if (!input.splitId) {
    const items = input.mode === 'itemised' ? (input.items?.length ?? 0) : 0;
    track('expense_added', { kind: 'manual', split: input.mode, context: 'personal', items });
  }
  // The backend knows which of the friends are on Hovi, and for whom it has changed.
  notifyHouse({ event: 'friend.split', id });
  return id;
}

/** Changes what a bill was for and when; what everybody owes for it stays. */
export async function saveSplitWords(
  splitId: string,
  { description, spentOn, totalCents }: Pick<SaveSplitInput, 'description' | 'spentOn' | 'totalCents'>,
): Promise<string> {
  const change = {
    p_split: splitId,
    p_description: description.trim(),
    p_total: toDollars(totalCents),
    p_spent_on: spentOn,
    p_paid_by: null,
    p_mode: null,
    p_shares: null,
  };
  const id = await twice(() => ask('save_personal_split', change));
  dataChanged();
  return id;
}

function splitArgs(input: SaveSplitInput) {
  const { mode, splitId, key } = input;
  return {
    p_split: splitId ?? null,
    p_key: splitId ? null : (key ?? null),
    p_description: input.description.trim(),
    p_total: toDollars(input.totalCents),
    p_spent_on: input.spentOn,
    p_paid_by: null,
    p_mode: mode,
    p_shares: input.shares.map(({ person, cents, weight }) => ({
      friend_id: person,
      amount: toDollars(cents),
      ...(mode === 'shares' && { weight: weight ?? 1 }),
    })),
    p_items: mode === 'itemised' ? (input.items ?? []).map(itemArgs) : null,
  };
}

function itemArgs({ name, cents, owners, units, ...measure }: SplitItemInput) {
  const friends = owners.filter((owner) => owner !== null);
  const forOwner = owners.includes(null);
  const unitsOf = (owner: Person) => units?.[owners.indexOf(owner)] ?? 0;
  return {
    name: name.trim(),
    price: toDollars(cents),
    for_owner: forOwner,
    friend_ids: friends,
    quantity: measure.quantity ?? null,
    unit_price: measure.unitPrice ?? null,
    unit: measure.unit ?? null,
    user_units:
      units?.length === owners.length ? (forOwner ? [null, ...friends] : friends).map(unitsOf) : null,
  };
}

/** Takes the bill out of every ledger that it is in. */
export async function deleteSplit(id: string): Promise<void> {
  // Without an answer the backend alone clears the photo away.
  const { data } = await supabase.from('personal_splits').select('photo_path').eq('id', id).maybeSingle();
  await twice(() => supabase.from('personal_splits').delete().eq('id', id).throwOnError());
  dataChanged();
  removePersonalPhotos([data?.photo_path]);
}

export type SplitPhoto = { splitId: string; ownerId: string; base64: string; replacing: string | null };

/** Keeps a photo with a split, in place of an earlier one. */
export async function attachSplitPhoto({ splitId, ownerId, base64, replacing }: SplitPhoto): Promise<void> {
  const path = await uploadPersonalPhoto(ownerId, base64, 'split-');
  try {
    const { data } = await twice(() =>
      supabase
        .from('personal_splits')
        .update({ photo_path: path })
        .eq('id', splitId)
        .select('id')
        .throwOnError(),
    );
    if (!data.length) throw new WordedError('That split is not there any more.', { code: 'PS001' });
  } catch (error) {
    // After a lost answer the split may name it already.
    if (provesNothingChanged(error)) removePersonalPhotos([path]);
    throw error;
  }
  if (replacing !== path) removePersonalPhotos([replacing]);
  dataChanged();
}

export async function clearSplitPhoto(splitId: string, path: string): Promise<void> {
  await twice(() =>
    supabase.from('personal_splits').update({ photo_path: null }).eq('id', splitId).throwOnError(),
  );
  dataChanged();
  removePersonalPhotos([path]);
}
