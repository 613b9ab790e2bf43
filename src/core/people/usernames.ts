import type { Answer } from '@/core/backend/answers';
import { failureWords } from '@/core/problems';
import type { ProfileRecord } from '@/core/records';
import { DAY_MS } from '@/money/dates';

export const USERNAME_MIN = 3;
export const USERNAME_MAX = 20;
/** How long a changed username stays. */
const USERNAME_CHANGE_DAYS = 30;

export type UsernameVerdict = Answer<'check_username'>;

/** The form in which usernames are stored and compared. */
export const normaliseUsername = (text: string) => text.trim().toLowerCase().replace(/^@/, '');

const SHAPE = new RegExp(`^[a-z0-9_]{${USERNAME_MIN},${USERNAME_MAX}}$`);
export const usernameShapeOk = (text: string) => SHAPE.test(normaliseUsername(text));

const SHAPE_RULE = `${USERNAME_MIN}–${USERNAME_MAX} characters: letters, numbers, underscore`;

const VERDICTS: Record<UsernameVerdict, string> = {
  ok: 'Available',
  taken: 'Already taken',
  reserved: 'That one is reserved',
  invalid: SHAPE_RULE,
};
export const usernameVerdictLabel = (verdict: UsernameVerdict) => VERDICTS[verdict] ?? SHAPE_RULE;

export const usernameErrorMessage = (error: unknown) => failureWords(error, 'Could not save that username.');

type Known<Columns extends keyof ProfileRecord> = Partial<Pick<ProfileRecord, Columns>> | null | undefined;

/** From when the username may change again; null when it may change now. On their first day users may think again. */
export function usernameChangeAvailableAt(
  profile: Known<'username_chosen' | 'username_changed_at' | 'created_at'>,
): Date | null {
  if (!profile?.username_chosen || !profile.username_changed_at) return null;
  if (profile.created_at && Date.now() - Date.parse(profile.created_at) < DAY_MS) return null;
  const free = new Date(profile.username_changed_at);
  free.setDate(free.getDate() + USERNAME_CHANGE_DAYS);
  return free.getTime() > Date.now() ? free : null;
}

/** Whether the user has yet to choose a username. */
export const needsUsernamePrompt = (profile: Known<'deleted_at' | 'is_placeholder' | 'username_chosen'>) =>
  Boolean(profile && !profile.deleted_at && !profile.is_placeholder && profile.username_chosen !== true);
