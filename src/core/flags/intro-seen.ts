/*
 * Reads and sets the profile columns that record which introductions the signed-in user has seen.
 */
import { supabase } from '@/core/backend/client';
import { currentUserId } from '@/core/backend/current-user';
import { updateProfile } from '@/core/people/profiles';

type IntroColumn = 'trips_intro_seen' | 'splits_intro_seen';

/** Whether the user has seen an introduction; nobody and unknown count as seen. */
export async function fetchIntroSeen(column: IntroColumn): Promise<boolean> {
  const userId = await currentUserId();
  if (!userId) return true;
  // A missing row comes back as null, but a failed query throws, so callers must be ready for a
  // rejection.
  const { data } = await supabase
    .from('profiles')
    .select('trips_intro_seen, splits_intro_seen')
    .eq('id', userId)
    .maybeSingle()
    .throwOnError();
  // A missing row or an empty column counts as seen.
  return data?.[column] ?? true;
}

export async function markIntroSeen(column: IntroColumn): Promise<void> {
  const userId = await currentUserId();
  if (userId) await updateProfile(userId, { [column]: true });
}
