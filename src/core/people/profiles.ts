import type { Answer } from '@/core/backend/answers';
import { ask, lookUp } from '@/core/backend/ask';
import { supabase } from '@/core/backend/client';
import { twice } from '@/core/backend/twice';
import type { ProfileRecord } from '@/core/records';
import { normaliseUsername, USERNAME_MIN, type UsernameVerdict, usernameShapeOk } from './usernames';

const CARD_COLUMNS = 'id, name, avatar_url, username, arrived_year, is_placeholder, deleted_at';

/** What lists of people show. Of somebody whose request waits, only the first four are known. */
export type ProfileCard = Pick<ProfileRecord, 'id' | 'name' | 'avatar_url' | 'username'> &
  Partial<Pick<ProfileRecord, 'city' | 'country' | 'arrived_year' | 'is_placeholder' | 'deleted_at'>>;

/** Any account, as its public page shows it to the user. */
export type PublicProfile = NonNullable<Answer<'public_profile'>>;

export type FoundProfile = Answer<'search_profiles'>[number];

export const byId = (cards: ProfileCard[]) => new Map(cards.map((card) => [card.id, card]));

/** The cards of these people, by id; whoever the user may not read is missing. */
export async function fetchProfilesById(ids: string[]): Promise<Map<string, ProfileCard>> {
  if (!ids.length) return new Map();
  const { data } = await supabase
    .from('profiles')
    .select(CARD_COLUMNS)
    .in('id', [...new Set(ids)])
    .throwOnError();
  return byId(data);
}

/** What users may change about themselves; their username has rules of its own. */
type ProfileChange = Partial<
  Pick<
    ProfileRecord,
    | 'avatar_url'
    | 'city'
    | 'country'
    | 'arrived_year'
    | 'onboarding_seen'
    | 'house_optional'
    | 'splits_intro_seen'
    | 'trips_intro_seen'
    | 'share_scans'
    | 'news_push'
    | 'friends_push'
    | 'social_push'
  >
> & { name?: string };

/** Writes what is given of the user's own profile; blank places are taken out. */
export async function updateProfile(userId: string, change: ProfileChange): Promise<void> {
  const row = { ...change };
  if (row.name !== undefined) row.name = row.name.trim();
  if (row.city !== undefined) row.city = row.city?.trim() || null;
  if (row.country !== undefined) row.country = row.country?.trim() || null;
  await twice(() => supabase.from('profiles').update(row).eq('id', userId).throwOnError());
}

const TOUCH_EVERY_MS = 60_000;
let touchedAt = 0;

/** Notes, once a minute at most, that the user is here. */
export async function touchLastSeen(): Promise<void> {
  if (Date.now() - touchedAt < TOUCH_EVERY_MS) return;
  touchedAt = Date.now();
  await ask('touch_last_seen').catch(() => {});
}

/** Accounts whose username begins like the text. */
export async function searchProfiles(text: string): Promise<FoundProfile[]> {
  const prefix = normaliseUsername(text);
  if (prefix.length < USERNAME_MIN) return [];
  return lookUp('search_profiles', { p_prefix: prefix });
}

/** Null for nobody, and for somebody who blocked the user. */
export const fetchPublicProfile = (who: { username: string } | { id: string }) =>
  lookUp('public_profile', 'id' in who ? { p_id: who.id } : { p_username: normaliseUsername(who.username) });

export async function checkUsername(text: string): Promise<UsernameVerdict> {
  if (!usernameShapeOk(text)) return 'invalid';
  return lookUp('check_username', { p_username: normaliseUsername(text) });
}

export const setUsername = (text: string) =>
  twice(() => ask('set_username', { p_username: normaliseUsername(text) }));
