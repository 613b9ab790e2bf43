import type { Session } from '@supabase/supabase-js';
import { isNetworkError } from '@/core/problems';

/** An authentication request that did not get through, as against one that was refused. */
export function isRetryableAuthFailure(error: unknown): boolean {
  if (!error) return false;
  return (error as { name?: unknown }).name === 'AuthRetryableFetchError' || isNetworkError(error);
}

/** Whether the app starts signed in, on the stored session without a network, or signed out. */
export function launchSession({
  session,
  error,
  stored,
}: {
  session: Session | null;
  error: unknown;
  stored: Session | null;
}): 'signed-in' | 'offline' | 'signed-out' {
  if (session) return 'signed-in';
  return stored && isRetryableAuthFailure(error) ? 'offline' : 'signed-out';
}

export function isStoredSession(value: unknown): value is Session {
  const { access_token, refresh_token, user } = (value ?? {}) as Partial<Record<keyof Session, unknown>>;
  return (
    typeof access_token === 'string' &&
    typeof refresh_token === 'string' &&
    refresh_token !== '' &&
    typeof (user as { id?: unknown } | null | undefined)?.id === 'string'
  );
}

/** After a token refresh the account is loaded again only if the last load was another's or failed. */
export const reloadAfterRefresh = (last: { for: string | null; failed: boolean }, userId: string) =>
  last.for !== userId || last.failed;
