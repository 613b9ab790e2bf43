/*
 * Merges the session, the saved profile and the sign-in provider's details into one view of the
 * user, with fallbacks for whatever is missing.
 */
import { useSession } from '@/core/session/session-provider';
import { useAppleName } from '@/first-run/sign-in';

type Metadata = Record<string, unknown>;

/**
 * The order of the keys is the order of preference; values that aren't strings are passed over.
 */
const firstText = (metadata: Metadata | undefined, ...keys: string[]) =>
  keys.map((key) => metadata?.[key]).find((value) => typeof value === 'string') as string | undefined;

/** The signed-in user, with what the account they signed in with tells of them. */
export function useKnownUser() {
  const { session, profile } = useSession();
  const user = session?.user;
  const provider = user?.app_metadata.provider;
  const userId = user?.id ?? '';
  // The saved name comes first, then the account's, then Apple's. Blank ones drop out after
  // trimming, so “ ” gives way to the next.
  const names = [profile?.name, firstText(user?.user_metadata, 'full_name', 'name'), useAppleName(userId)];
  const googlePhoto =
    provider === 'google' ? (firstText(user?.user_metadata, 'avatar_url', 'picture') ?? null) : null;
  return {
    userId,
    email: user?.email,
    profile,
    provider: provider === 'apple' || provider === 'google' ? (provider as 'apple' | 'google') : null,
    name: names.map((name) => name?.trim()).find(Boolean) ?? '',
    googlePhoto,
    photo: profile?.avatar_url || googlePhoto,
  };
}
