import type { SupabaseClient } from '@supabase/supabase-js';

/**
 * The parts of the client kit that it has no setting for and keeps to itself. They are named here alone: a newer kit may
 * call them otherwise, which nothing but this would tell.
 */
type Internals = {
  rest: { retry?: boolean };
  auth: {
    lastRefreshFailure: { result: { error: unknown } } | null;
    _removeSession(): Promise<void>;
  };
};

export function internalsOf(client: Pick<SupabaseClient, 'auth'>): Internals {
  const kit = client as unknown as Internals;
  if (__DEV__) {
    const missing = [
      !('retry' in (kit.rest ?? {})) && 'rest.retry',
      !('lastRefreshFailure' in kit.auth) && 'auth.lastRefreshFailure',
      typeof kit.auth._removeSession !== 'function' && 'auth._removeSession',
    ].filter(Boolean);
    if (missing.length) {
      throw new Error(
        `The backend's client has no ${missing.join(', ')} any more. Find what has taken its place: client-internals.ts`,
      );
    }
  }
  return kit;
}
