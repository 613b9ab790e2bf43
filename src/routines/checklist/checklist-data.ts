import { supabase } from '@/core/backend/client';
import { changeOnce, insertOnce, isStoredAlready, underKeptId } from '@/core/backend/lost-answers';
import { twice } from '@/core/backend/twice';
import { errorWords, worded } from '@/core/error-words';
import { base64ToArrayBuffer } from '@/core/photos/base64';
import { discardPhotos } from '@/core/photos/discard-photos';
import { createSignedAddresses } from '@/core/photos/signed-addresses';
import { storePhoto } from '@/core/photos/store-photo';
import { failureWords, provesNothingChanged, WordedError } from '@/core/problems';
import type { Row } from '@/database';
import { sha256 } from '@/platform/random';
import { type ChecklistItemRecord, cleanTitle, NOTE_MAX } from './checklist-rules';

/** A photo of what was packed. */
export type ChecklistCommentRecord = Row<'checklist_comments'>;

const ITEM_COLUMNS =
  'id, group_id, title, note, added_by, created_at, done_by, done_at, sort_key, updated_at, comments:checklist_comments(id, photo_path, created_at)';
const PHOTO_COLUMNS = 'id, item_id, group_id, author_id, photo_path, created_at';

const BUCKET = 'checklist';
const addresses = createSignedAddresses(BUCKET, { seconds: 3600, renewBeforeMs: 600_000 });

const checklistErrorMessage = errorWords(
  { '42501': 'You’re no longer on this trip.' },
  'Something went wrong.',
);

/** The answer; a refusal is thrown with a sentence for the user. */
const withWords = <Answer>(query: PromiseLike<Answer>) => worded(query, checklistErrorMessage);

export async function fetchChecklist(groupId: string): Promise<ChecklistItemRecord[]> {
  const query = supabase
    .from('checklist_items')
    .select(ITEM_COLUMNS)
    .eq('group_id', groupId)
    .order('sort_key')
    .throwOnError();
  return (await withWords(query)).data;
}

export async function fetchChecklistItem(itemId: string): Promise<ChecklistItemRecord | null> {
  const query = supabase
    .from('checklist_items')
    .select(ITEM_COLUMNS)
    .eq('id', itemId)
    .maybeSingle()
    .throwOnError();
  return (await withWords(query)).data;
}

/** Also succeeds when an earlier try under the same id was stored. */
export async function addChecklistItem({
  id,
  groupId,
  title,
}: {
  id: string;
  groupId: string;
  title: string;
}): Promise<void> {
  const row = { id, group_id: groupId, title: cleanTitle(title) };
  await withWords(insertOnce('checklist_items', row, 'id'));
}

const changeItem = (itemId: string, change: Partial<Row<'checklist_items'>>) =>
  withWords(changeOnce('checklist_items', itemId, change));

export async function setChecklistDone(itemId: string, done: boolean): Promise<void> {
  await changeItem(itemId, { done_at: done ? new Date().toISOString() : null });
}

/** A title without any words changes nothing at all. */
export async function updateChecklistItem(
  itemId: string,
  change: { title?: string; note?: string },
): Promise<void> {
  const title = change.title === undefined ? undefined : cleanTitle(change.title);
  if (title === '') return;
  const note = change.note?.trim().slice(0, NOTE_MAX);
  await changeItem(itemId, {
    ...(title !== undefined && { title }),
    ...(note !== undefined && { note: note || null }),
  });
}

/** The line goes with its photos. */
export async function deleteChecklistItem(itemId: string): Promise<void> {
  const photos = await fetchChecklistPhotos(itemId).catch((): ChecklistCommentRecord[] => []);
  await withWords(twice(() => supabase.from('checklist_items').delete().eq('id', itemId).throwOnError()));
  discardPhotos(
    BUCKET,
    photos.map(({ photo_path }) => photo_path),
  );
}

/** The newest first. */
export async function fetchChecklistPhotos(itemId: string): Promise<ChecklistCommentRecord[]> {
  const query = supabase
    .from('checklist_comments')
    .select(PHOTO_COLUMNS)
    .eq('item_id', itemId)
    .not('photo_path', 'is', null)
    .order('created_at', { ascending: false })
    .throwOnError();
  return (await withWords(query)).data;
}

const checklistPhotoPath = (groupId: string, itemId: string, uuid: string) =>
  `${groupId}/${itemId}/${uuid}.jpg`;

type NewPhoto = { groupId: string; itemId: string; authorId: string; photoBase64: string };

/** Also succeeds when the same photo has been chosen before and only the answer got lost. */
export async function addChecklistPhoto({ groupId, itemId, authorId, photoBase64 }: NewPhoto): Promise<void> {
  await underKeptId(['checklist photo', itemId, await sha256(photoBase64)], async (id) => {
    const path = checklistPhotoPath(groupId, itemId, id);
    await storePhoto(BUCKET, path, base64ToArrayBuffer(photoBase64)).catch((error) => {
      throw new WordedError(failureWords(error, 'Couldn’t upload that photo.'), error);
    });
    const row = { id, item_id: itemId, group_id: groupId, author_id: authorId, photo_path: path };
    await twice(async () => {
      const { error } = await supabase.from('checklist_comments').insert(row);
      if (!error || isStoredAlready(error)) return;
      // After a lost answer the stored row may show it.
      if (provesNothingChanged(error)) discardPhotos(BUCKET, [path]);
      throw new WordedError(checklistErrorMessage(error), error);
    });
  });
}

export async function deleteChecklistPhoto({ id, photo_path }: ChecklistCommentRecord): Promise<void> {
  const photo = () => supabase.from('checklist_comments');
  const { count } = await withWords(
    twice(() => photo().delete({ count: 'exact' }).eq('id', id).throwOnError()),
  );
  // Whoever may not delete it is told by nothing but that it stays.
  if (!count && (await withWords(photo().select('id').eq('id', id).throwOnError())).data.length) {
    throw new WordedError('Only the person who added that photo, or the organiser, can remove it.');
  }
  discardPhotos(BUCKET, [photo_path]);
}

/** Addresses by path, which work for an hour; without those that can't be had. */
export const signedChecklistPhotos = (paths: readonly string[]): Promise<Map<string, string>> =>
  addresses.sign(paths.filter(Boolean)).catch(() => new Map());
