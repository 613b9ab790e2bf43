/*
 * Reads one announcement with its reaction counts, and writes a user's reactions and read mark.
 * Fetching the announcement and setting a reaction throw database errors to the caller, while
 * marking as read ignores the result.
 */
import type { ReactionCount } from '@/core/announcements/reactions';
import { lookUp } from '@/core/backend/ask';
import { supabase } from '@/core/backend/client';
import { isStoredAlready } from '@/core/backend/lost-answers';
import { twice } from '@/core/backend/twice';
import type { Row } from '@/database';

/** A message of the maker's to everybody. */
export type AnnouncementRecord = Row<'announcements'>;

/**
 * Null means that no row has this id; a failed request throws instead.
 */
export async function fetchAnnouncement(id: string): Promise<AnnouncementRecord | null> {
  const { data } = await supabase
    .from('announcements')
    .select('id, kind, title, body, link, created_at')
    .eq('id', id)
    .maybeSingle()
    .throwOnError();
  return data;
}

export async function fetchReactionCounts(id: string): Promise<ReactionCount[]> {
  const rows = await lookUp('announcement_reaction_counts', { p_ids: [id] });
  return rows.map(({ emoji, n, mine }) => ({ emoji, n, mine }));
}

export async function setReaction(id: string, userId: string, emoji: string, on: boolean): Promise<void> {
  const row = { announcement_id: id, user_id: userId, emoji };
  const reactions = () => supabase.from('announcement_reactions');
  await twice(async () => {
    // A repeated insert may meet the row an earlier attempt stored, so that error counts as
    // success. A delete that matches nothing is no error.
    const { error } = on ? await reactions().insert(row) : await reactions().delete().match(row);
    if (error && !(on && isStoredAlready(error))) throw error;
  });
}

/** Whatever comes of it: the next opening tries again. */
export async function markAnnouncementRead(id: string): Promise<void> {
  // The unread condition keeps an earlier read time from being overwritten.
  await supabase
    .from('notifications')
    .update({ read_at: new Date().toISOString() })
    .eq('path', `/announcement/${id}`)
    .is('read_at', null);
}
