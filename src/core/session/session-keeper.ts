import type { AuthChangeEvent, Session } from '@supabase/supabase-js';
import { SESSION_KEY, sessionStore, supabase } from '@/core/backend/client';
import { retryPendingUnregister } from '@/core/push/registration';
import type { ProfileRecord } from '@/core/records';
import { type AccountPlace, createAccountLoader } from './account-loader';
import { isStoredSession, launchSession, reloadAfterRefresh } from './launch-session';
import { sessionEnded } from './session-end';
import { reportSignIn, traceSignIn } from './sign-in-trace';
import { signOut } from './sign-out';

/** An account read so shortly ago is read anew only when somebody asks for it. */
const RECENT_MS = 2000;

type Place = AccountPlace & { setSession: (session: Session | null) => void };

/** Follows the client's session, and keeps the account that belongs to it loaded. */
export function createSessionKeeper({ setSession, ...place }: Place) {
  const account = createAccountLoader(place);
  let held: Session | null = null;
  let next: Promise<void> | null = null;

  function hold(session: Session | null): void {
    const former = held?.user.id;
    held = session;
    setSession(session);
    if (former && former !== session?.user.id) sessionEnded();
  }

  /** Takes over what the client says of the session; without a network the stored one goes on. */
  async function apply(current: Session | null, error: unknown): Promise<void> {
    if (current) {
      const same = held?.user.id === current.user.id && held.access_token === current.access_token;
      if (!same) hold(current);
      return account.loadOnce(current.user.id);
    }
    const stored = await readStoredSession();
    if (!stored || launchSession({ session: null, error, stored }) !== 'offline') {
      hold(null);
      return account.load(null);
    }
    traceSignIn('session: offline, kept the stored session');
    if (held?.user.id !== stored.user.id) hold(stored);
    return account.loadOnce(stored.user.id, true);
  }

  async function retryLoad(): Promise<void> {
    try {
      const { data, error } = await supabase.auth
        .getSession()
        .catch((thrown) => ({ data: { session: null }, error: thrown }));
      await apply(data.session, error);
    } catch {
      // The state stays as it was; the next try comes by itself.
    }
  }

  /** What another phone did to the session or its address would stay unknown for as long as the token is good. */
  async function followOtherPhones(): Promise<void> {
    const asked = held;
    if (!asked) return;
    const { data: state } = await supabase.rpc('session_state');
    if (held !== asked) return;
    if (state === 'ended') await signOut({ everywhere: false });
    else if (state === 'outdated') await supabase.auth.refreshSession();
  }

  /** A load that runs may have begun before the caller's write: one more follows it, for all who ask meanwhile. */
  async function refreshHouse(): Promise<void> {
    if (!held) return;
    next ??= (account.running()?.over ?? Promise.resolve())
      .catch(() => {})
      .then(() => {
        next = null;
        return retryLoad();
      });
    await next;
  }

  async function renewHouse(): Promise<void> {
    const { for: userId, began } = account.running() ?? account.last();
    const isRecent = userId === held?.user.id && Math.abs(Date.now() - began) < RECENT_MS;
    if (!isRecent) await refreshHouse();
  }

  function handleAuthEvent(event: AuthChangeEvent, session: Session | null): void {
    const wasHeld = held !== null;
    // An offline start keeps its stored session.
    if (event !== 'INITIAL_SESSION' || session) hold(session);
    if (event === 'SIGNED_OUT') {
      reportSignIn('auth: SIGNED_OUT');
      if (!wasHeld) sessionEnded();
    } else {
      traceSignIn(`auth: ${event}`);
    }
    const userId = session?.user.id ?? null;
    const mayBeNews =
      event === 'SIGNED_IN' ||
      (event === 'TOKEN_REFRESHED' && userId && reloadAfterRefresh(account.last(), userId));
    // The client holds a lock while it tells of events; calling it back from here would wait for ever.
    const later = (work: () => Promise<void>) => setTimeout(() => void work().catch(() => {}), 0);
    if (event === 'SIGNED_OUT' || event === 'USER_UPDATED') later(() => account.load(userId));
    else if (mayBeNews) later(() => account.loadOnce(userId));
  }

  return {
    handleAuthEvent,
    retryLoad,
    refreshHouse,
    renewHouse,
    patchProfile: (change: Partial<ProfileRecord>): void =>
      place.setAccount((known) =>
        known.profile ? { ...known, profile: { ...known.profile, ...change } } : known,
      ),
    signOut: () => signOut(),

    start(): void {
      void retryLoad().finally(() => {
        if (!account.hasBegun()) place.onLoaded();
        void followOtherPhones();
      });
      void retryPendingUnregister();
    },

    /** Meanwhile the user may have changed their profile, or moved, on another phone or in another tab. */
    comeBack(): void {
      void renewHouse();
      void followOtherPhones();
    },
  };
}

/** The session as the client last stored it; the client itself answers none while its refresh cannot get through. */
async function readStoredSession(): Promise<Session | null> {
  try {
    const stored: unknown = JSON.parse((await sessionStore.getItem(SESSION_KEY)) ?? 'null');
    return isStoredSession(stored) ? stored : null;
  } catch {
    return null;
  }
}
