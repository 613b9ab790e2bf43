import type { AuthChangeEvent, Session } from '@supabase/supabase-js';
import { createContext, type ReactNode, useContext, useEffect, useMemo, useRef, useState } from 'react';
import { AppState } from 'react-native';
import { supabase } from '@/core/backend/client';
import { clearFocusCache } from '@/core/data/focus-cache';
import { clearAllDrafts } from '@/core/drafts/draft-store';
import { applySeatPhotos, seatPhotoMap } from '@/core/photos/seat-photos';
import { retryPendingUnregister } from '@/core/push/registration';
import type { GroupMemberRecord, GroupRecord, ProfileRecord } from '@/core/records';
import { settleWithin } from '@/core/settle-within';
import { fetchAccount, readSnapshot, writeSnapshot } from './account-data';
import { isStoredSession, launchSession, reloadAfterRefresh } from './launch-session';
import { createLoadGate } from './load-gate';
import { reportSignIn, traceSignIn } from './sign-in-trace';
import { signOut } from './sign-out';

export const LOAD_RETRY_MS = 30_000;
const SESSION_WAIT_MS = 3000;

/** What is known of the account. "Known for" names the user for whom a part was loaded or restored. */
type Account = {
  profile: ProfileRecord | null;
  profileKnownFor: string | null;
  house: GroupRecord | null;
  members: GroupMemberRecord[];
  houseKnownFor: string | null;
  isAppAdmin: boolean;
  /** "stale": the last load failed, but the account is known. "unknown": it never was. */
  status: 'none' | 'stale' | 'unknown';
};

const NO_ACCOUNT: Account = {
  profile: null,
  profileKnownFor: null,
  house: null,
  members: [],
  houseKnownFor: null,
  isAppAdmin: false,
  status: 'none',
};

export type SessionContextValue = {
  session: Session | null;
  profile: ProfileRecord | null;
  /** The user's current house; trips are not part of the session. */
  house: GroupRecord | null;
  /** In the order of joining, those who left included. */
  members: GroupMemberRecord[];
  /** Until the first load has put its data in place. */
  loading: boolean;
  /** The account is loaded only when this is the session's user. */
  loadedFor: string | null;
  loadFailed: boolean;
  isAppAdmin: boolean;
  retryLoad: () => Promise<void>;
  refreshHouse: () => Promise<void>;
  /** Changes the held profile only. */
  patchProfile: (change: Partial<ProfileRecord>) => void;
  signOut: () => Promise<void>;
};

const SessionContext = createContext<SessionContextValue>({
  session: null,
  profile: null,
  house: null,
  members: [],
  loading: true,
  loadedFor: null,
  loadFailed: false,
  isAppAdmin: false,
  retryLoad: async () => {},
  refreshHouse: async () => {},
  patchProfile: () => {},
  signOut: async () => {},
});

export const useSession = () => useContext(SessionContext);

/** The members of the house who have not left. */
export function useActiveMembers(): GroupMemberRecord[] {
  const { members } = useSession();
  return useMemo(() => members.filter(({ left_at }) => !left_at), [members]);
}

/** Follows the signed-in session and keeps its account loaded, also without a network. */
export function SessionProvider({ children }: { children: ReactNode }) {
  const [session, setSession] = useState<Session | null>(null);
  const [account, setAccount] = useState(NO_ACCOUNT);
  const [loading, setLoading] = useState(true);
  const [loadedFor, setLoadedFor] = useState<string | null>(null);
  const [gate] = useState(() => createLoadGate(() => setLoading(false)));
  const lastLoad = useRef<{ for: string | null; failed: boolean }>({ for: null, failed: false });
  const held = useRef<Session | null>(null);

  const [actions] = useState(() => {
    const hold = (next: Session | null) => {
      held.current = next;
      setSession(next);
    };

    const load = async (of: Session | null, offline = false): Promise<void> => {
      const token = gate.begin();
      const userId = of?.user.id ?? null;
      try {
        if (!userId) {
          lastLoad.current = { for: null, failed: false };
          setAccount(NO_ACCOUNT);
          return;
        }
        const { profile, home, isAppAdmin } = await fetchAccount(userId, offline);
        const anyFailed = profile.failed || home.failed;
        const snapshot = anyFailed ? await readSnapshot(userId) : null;
        if (!token.current()) return;

        setLoadedFor(userId);
        traceSignIn('session: loaded', {
          profile: Boolean(profile.value),
          profileFailed: profile.failed,
          usernameChosen: profile.value?.username_chosen === true,
          house: Boolean(home.value?.house),
          houseFailed: home.failed,
          offline,
          snapshot: Boolean(snapshot),
        });
        lastLoad.current = { for: userId, failed: anyFailed };
        setAccount((known) => {
          const next = { ...known };
          if (!profile.failed) {
            Object.assign(next, { profile: profile.value, profileKnownFor: userId, isAppAdmin });
          } else if (snapshot) {
            next.isAppAdmin = snapshot.isAppAdmin === true;
            if (known.profileKnownFor !== userId) {
              Object.assign(next, { profile: snapshot.profile, profileKnownFor: userId });
            }
          }
          const restored = known.houseKnownFor !== userId ? snapshot : null;
          const { house, members } = home.value ?? restored ?? known;
          if (home.value || restored) Object.assign(next, { house, members, houseKnownFor: userId });
          const isKnown = next.profileKnownFor === userId && next.houseKnownFor === userId;
          return { ...next, status: isKnown ? (anyFailed ? 'stale' : 'none') : 'unknown' };
        });
        token.open();

        if (!profile.failed && !home.failed) {
          void writeSnapshot(userId, { profile: profile.value, ...home.value, isAppAdmin });
        }
        if (home.value?.house) {
          const photos = await seatPhotoMap(home.value.house.id);
          if (photos && token.current()) {
            setAccount((known) => ({ ...known, members: applySeatPhotos(known.members, photos) }));
          }
        }
      } finally {
        if (token.current()) setLoadedFor(userId);
        token.open();
      }
    };

    /** Takes over what the client says of the session; without a network the stored one goes on. */
    const apply = async (current: Session | null, error: unknown): Promise<void> => {
      if (current) {
        const same =
          held.current?.user.id === current.user.id && held.current.access_token === current.access_token;
        if (!same) hold(current);
        return load(held.current);
      }
      const stored = await readStoredSession();
      if (!stored || launchSession({ session: null, error, stored }) !== 'offline') {
        hold(null);
        return load(null);
      }
      traceSignIn('session: offline, kept the stored session');
      if (held.current?.user.id !== stored.user.id) hold(stored);
      return load(held.current, true);
    };

    const retryLoad = async (): Promise<void> => {
      try {
        // Renewing a stale session without a network takes the client kit half a minute. Whatever comes of it
        // later arrives as an event.
        const { data, error } = await settleWithin<{ data: { session: Session | null }; error: unknown }>(
          supabase.auth.getSession(),
          SESSION_WAIT_MS,
          { data: { session: null }, error: { name: 'AuthRetryableFetchError' } },
        );
        await apply(data.session, error);
      } catch {
        // The state stays as it was; the next try comes by itself.
      }
    };

    return {
      retryLoad,
      refreshHouse: async () => {
        if (held.current) await retryLoad();
      },
      patchProfile: (change: Partial<ProfileRecord>) =>
        setAccount((known) =>
          known.profile ? { ...known, profile: { ...known.profile, ...change } } : known,
        ),
      signOut,

      start: () => {
        void retryLoad().finally(() => {
          if (!gate.started()) setLoading(false);
        });
        void retryPendingUnregister();
      },

      handleAuthEvent: (event: AuthChangeEvent, next: Session | null) => {
        // An offline start keeps its stored session.
        if (event !== 'INITIAL_SESSION' || next) hold(next);
        if (event === 'SIGNED_OUT') {
          reportSignIn('auth: SIGNED_OUT');
          clearAllDrafts();
          void clearFocusCache();
        } else {
          traceSignIn(`auth: ${event}`);
        }
        const accountMayDiffer =
          event === 'SIGNED_IN' ||
          event === 'SIGNED_OUT' ||
          event === 'USER_UPDATED' ||
          (event === 'TOKEN_REFRESHED' && next && reloadAfterRefresh(lastLoad.current, next.user.id));
        // The client holds a lock while it tells of events; calling it back from here would wait for ever.
        if (accountMayDiffer) setTimeout(() => void load(next).catch(() => {}), 0);
      },
    };
  });

  useEffect(() => {
    const { data } = supabase.auth.onAuthStateChange(actions.handleAuthEvent);
    actions.start();
    return () => data.subscription.unsubscribe();
  }, [actions]);

  const retrying = account.status !== 'none' && session !== null;
  useEffect(() => {
    if (!retrying) return;
    const timer = setInterval(() => void actions.retryLoad(), LOAD_RETRY_MS);
    const foreground = AppState.addEventListener('change', (state) => {
      if (state === 'active') void actions.retryLoad();
    });
    return () => {
      clearInterval(timer);
      foreground.remove();
    };
  }, [retrying, actions]);

  const value = useMemo(
    (): SessionContextValue => ({
      session,
      profile: account.profile,
      house: account.house,
      members: account.members,
      isAppAdmin: account.isAppAdmin,
      loadFailed: account.status === 'unknown',
      loading,
      loadedFor,
      retryLoad: actions.retryLoad,
      refreshHouse: actions.refreshHouse,
      patchProfile: actions.patchProfile,
      signOut: actions.signOut,
    }),
    [session, account, loading, loadedFor, actions],
  );
  return <SessionContext.Provider value={value}>{children}</SessionContext.Provider>;
}

/** The session as the client last stored it; the client itself answers none while its refresh cannot get through. */
async function readStoredSession(): Promise<Session | null> {
  try {
    const { storage, storageKey } = supabase.auth as unknown as {
      storage: { getItem(key: string): Promise<string | null> };
      storageKey: string;
    };
    const stored: unknown = JSON.parse((await storage.getItem(storageKey)) ?? 'null');
    return isStoredSession(stored) ? stored : null;
  } catch {
    return null;
  }
}
