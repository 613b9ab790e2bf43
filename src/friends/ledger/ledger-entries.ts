import { notedWhileSaving } from '@/core/backend/being-saved';
import { supabase } from '@/core/backend/client';
import { isStoredAlready } from '@/core/backend/lost-answers';
import { twice } from '@/core/backend/twice';
import { dataChanged } from '@/core/data/data-changed';
import { removePersonalPhotos } from '@/core/photos/personal-photos';
import { notifyHouse } from '@/core/push/notify';
import { track } from '@/core/statistics/usage-statistics';
import type { NewRow } from '@/database';
import { toDollars } from '@/money/money';
import type { EntryKind, EntryMethod, LedgerEntryRecord } from '@/money/records';
import { randomUuid } from '@/platform/random';
import { maybeAskForRating } from '@/shell/rating/maybe-ask-for-rating';

export type NewLedgerEntry = {
  /** Made on the phone and kept through every try: an entry whose answer was lost is not stored twice. */
  id: string;
  ownerId: string;
  /** The owner's row for the person. */
  friendId: string;
  kind: EntryKind;
  amountCents: number;
  note?: string;
  occurredOn: string;
  photoPath?: string | null;
  method?: EntryMethod | null;
  /** What the friend owed, less what the user did, when a payment was made out: it is stored for that balance alone. */
  seenCents?: number;
};

/** Refuses a payment for a balance that has changed. */
export const BALANCE_CHANGED = 'WF017';

/** For an entry that is about to be written. */
export const newEntryId = randomUuid;

const entries = () => supabase.from('personal_entries');

/** Stores an IOU or a payment. */
export async function addEntry(entry: NewLedgerEntry): Promise<LedgerEntryRecord> {
  const { id, ownerId, friendId, kind } = entry;
  const values = {
    friend_id: friendId,
    kind,
    amount: toDollars(entry.amountCents),
    note: entry.note?.trim() || null,
    occurred_on: entry.occurredOn,
    photo_path: entry.photoPath ?? null,
    method: entry.method ?? null,
  };
  const stored = await notedWhileSaving({ table: 'personal_entries', match: { id } }, () =>
    twice(() => insertOrUpdate({ id, owner_id: ownerId, seen_cents: entry.seenCents }, values)),
  );
  // The backend knows whether the friend is on Hovi.
  notifyHouse({ event: 'friend.entry', id });
  if (kind === 'they_owe' || kind === 'i_owe') {
    track('expense_added', { kind: 'iou', context: 'personal' });
  } else {
    track('settle_up_recorded', { context: 'personal', step: 'payment' });
    maybeAskForRating('payment');
  }
  dataChanged();
  return stored;
}

type Entry = NewRow<'personal_entries'>;
type Key = 'id' | 'owner_id' | 'seen_cents';

async function insertOrUpdate(
  row: { id: string } & Pick<Entry, Key>,
  values: Omit<Entry, Key>,
): Promise<LedgerEntryRecord> {
  const { data, error } = await entries()
    .insert({ ...row, ...values })
    .select()
    .single();
  if (!error) return data;
  if (!isStoredAlready(error)) throw error;
  // An earlier try was stored; the user may have changed the entry since.
  const { data: earlier } = await entries()
    .update(values)
    .eq('id', row.id)
    .eq('owner_id', row.owner_id)
    .select()
    .maybeSingle()
    .throwOnError();
  if (!earlier) throw error;
  return earlier;
}

export async function deleteEntry(entry: Pick<LedgerEntryRecord, 'id' | 'photo_path'>): Promise<void> {
  await twice(() => entries().delete().eq('id', entry.id).throwOnError());
  dataChanged();
  removePersonalPhotos([entry.photo_path]);
}
