import type { AuthChangeEvent, Session } from '@supabase/supabase-js';
import { createContext, type ReactNode, useContext, useEffect, useMemo, useRef, useState } from 'react';
import { AppState } from 'react-native';
import { supabase } from '@/core/backend/client';
import { onRefusal } from '@/core/backend/refusals';
import { dataChanged, onFreshnessAsked } from '@/core/data/data-changed';
import { applySeatPhotos, seatPhotoMap } from '@/core/photos/seat-photos';
import { retryPendingUnregister } from '@/core/push/registration';
import type { GroupMemberRecord, GroupRecord, ProfileRecord } from '@/core/records';
import { settleWithin } from '@/core/settle-within';
import { type AccountAnswers, fetchAccount, NO_ANSWERS, readSnapshot, writeSnapshot } from './account-data';
import { isStoredSession, launchSession, reloadAfterRefresh } from './launch-session';
import { createLoadGate, type LoadToken } from './load-gate';
import { sessionEnded } from './session-end';
import { reportSignIn, traceSignIn } from './sign-in-trace';
import { signOut } from './sign-out';

export const LOAD_RETRY_MS = 30_000;
/** One lost answer is soon made good: somebody who has just got a house would be asked to set one up. */
const FIRST_RETRY_MS = 2000;
/** An account that has not come by then counts as out of reach, until its answer does come. */
const ACCOUNT_WAIT_MS = 5000;
/** An account read so shortly ago is read anew only when somebody asks for it. */
const RECENT_MS = 2000;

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

const NO_LOAD = { for: null, failed: false, at: 0 };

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
  /** Answers once what was written before the call shows. */
  refreshHouse: () => Promise<void>;
  /** The same for a screen that opens, which needs no more than what was read a moment ago. */
  renewHouse: () => Promise<void>;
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
  renewHouse: async () => {},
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
  const lastLoad = useRef<{ for: string | null; failed: boolean; at: number }>(NO_LOAD);
  const held = useRef<Session | null>(null);

  const [actions] = useState(() => {
    type Load = { for: string | null; offline: boolean; over: Promise<void> };
    let running: Load | null = null;
    let next: Promise<void> | null = null;

    const hold = (session: Session | null) => {
      const former = held.current?.user.id;
      held.current = session;
      setSession(session);
      if (former && former !== session?.user.id) sessionEnded();
    };

    const load = (of: Session | null, offline = false): Promise<void> => {
      const over = loadAccount(of?.user.id ?? null, offline).finally(() => {
        if (running === own) running = null;
      });
      const own: Load = { for: of?.user.id ?? null, offline, over };
      running = own;
      return over;
    };

    /** For what tells of no write: a load for the same user that runs already will do. */
    const loadOnce = (of: Session | null, offline = false): Promise<void> =>
      running && running.for === of?.user.id && running.offline === offline
        ? running.over
        : load(of, offline);

    const loadAccount = async (userId: string | null, offline: boolean): Promise<void> => {
      const token = gate.begin();
      try {
        if (!userId) {
          lastLoad.current = NO_LOAD;
          setAccount(NO_ACCOUNT);
          return;
        }
        const asked = fetchAccount(userId, offline);
        const answers = await settleWithin(asked, ACCOUNT_WAIT_MS, NO_ANSWERS);
        await show(userId, answers, offline, token);
        if (answers === NO_ANSWERS && !offline) {
          void asked.then((late) => show(userId, late, false, token)).catch(() => {});
        }
      } finally {
        if (token.current()) setLoadedFor(userId);
        token.open();
      }
    };

    const show = async (
      userId: string,
      { profile, home, isAppAdmin }: AccountAnswers,
      offline: boolean,
      token: LoadToken,
    ): Promise<void> => {
      const anyFailed = profile.failed || home.failed;
      const snapshot = anyFailed ? await readSnapshot(userId) : null;
      if (!token.current()) return;
      // Deleted on another phone. Waited for, or the gate would take them for a newcomer meanwhile.
      if (profile.value?.deleted_at) return signOut({ everywhere: false });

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
      const isBack = lastLoad.current.for === userId && lastLoad.current.failed && !anyFailed;
      lastLoad.current = { for: userId, failed: anyFailed, at: Date.now() };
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
        if (home.value || restored) {
          next.house = sameIfEqual(known.house, house);
          next.members = sameIfEqual(known.members, withKnownPhotos(members, known.members));
          next.houseKnownFor = userId;
        }
        const isKnown = next.profileKnownFor === userId && next.houseKnownFor === userId;
        return { ...next, status: isKnown ? (anyFailed ? 'stale' : 'none') : 'unknown' };
      });
      token.open();
      // Screens that failed meanwhile load anew, and what waits on the phone is sent.
      if (isBack) dataChanged();

      if (!profile.failed && !home.failed) {
        void writeSnapshot(userId, { profile: profile.value, ...home.value, isAppAdmin });
      }
      if (home.value?.house) {
        const photos = await seatPhotoMap(home.value.house.id);
        if (photos && token.current()) {
          setAccount((known) => ({
            ...known,
            members: sameIfEqual(known.members, applySeatPhotos(withoutPhotos(known.members), photos)),
          }));
        }
      }
    };

    /** Takes over what the client says of the session; without a network the stored one goes on. */
    const apply = async (current: Session | null, error: unknown): Promise<void> => {
      if (current) {
        const same =
          held.current?.user.id === current.user.id && held.current.access_token === current.access_token;
        if (!same) hold(current);
        return loadOnce(held.current);
      }
      const stored = await readStoredSession();
      if (!stored || launchSession({ session: null, error, stored }) !== 'offline') {
        hold(null);
        return load(null);
      }
      traceSignIn('session: offline, kept the stored session');
      if (held.current?.user.id !== stored.user.id) hold(stored);
      return loadOnce(held.current, true);
    };

    const retryLoad = async (): Promise<void> => {
      try {
        const { data, error } = await supabase.auth
          .getSession()
          .catch((thrown) => ({ data: { session: null }, error: thrown }));
        await apply(data.session, error);
      } catch {
        // The state stays as it was; the next try comes by itself.
      }
    };

    /** What another phone did to the session or its address would stay unknown for as long as the token is good. */
    const followOtherPhones = async (): Promise<void> => {
      const asked = held.current;
      if (!asked) return;
      const { data: state } = await supabase.rpc('session_state');
      if (held.current !== asked) return;
      if (state === 'ended') await signOut({ everywhere: false });
      else if (state === 'outdated') await supabase.auth.refreshSession();
    };

    /** A load that runs may have begun before the caller's write: one more follows it, for all who ask meanwhile. */
    const refreshHouse = async (): Promise<void> => {
      if (!held.current) return;
      next ??= (running?.over ?? Promise.resolve())
        .catch(() => {})
        .then(() => {
          next = null;
          return retryLoad();
        });
      await next;
    };

    const renewHouse = async (): Promise<void> => {
      const { for: userId, at } = lastLoad.current;
      const isRecent = userId === held.current?.user.id && Math.abs(Date.now() - at) < RECENT_MS;
      if (!isRecent && !running) await refreshHouse();
    };

    return {
      retryLoad,
      refreshHouse,
      renewHouse,
      /** Meanwhile the user may have changed their profile, or moved, on another phone or in another tab. */
      comeBack: () => {
        void renewHouse();
        void followOtherPhones();
      },
      patchProfile: (change: Partial<ProfileRecord>) =>
        setAccount((known) =>
          known.profile ? { ...known, profile: { ...known.profile, ...change } } : known,
        ),
      signOut: () => signOut(),

      start: () => {
        void retryLoad().finally(() => {
          if (!gate.started()) setLoading(false);
          void followOtherPhones();
        });
        void retryPendingUnregister();
      },

      handleAuthEvent: (event: AuthChangeEvent, session: Session | null) => {
        const wasHeld = held.current !== null;
        // An offline start keeps its stored session.
        if (event !== 'INITIAL_SESSION' || session) hold(session);
        if (event === 'SIGNED_OUT') {
          reportSignIn('auth: SIGNED_OUT');
          if (!wasHeld) sessionEnded();
        } else {
          traceSignIn(`auth: ${event}`);
        }
        const mayBeNews =
          event === 'SIGNED_IN' ||
          (event === 'TOKEN_REFRESHED' && session && reloadAfterRefresh(lastLoad.current, session.user.id));
        // The client holds a lock while it tells of events; calling it back from here would wait for ever.
        const later = (work: () => Promise<void>) => setTimeout(() => void work().catch(() => {}), 0);
        if (event === 'SIGNED_OUT' || event === 'USER_UPDATED') later(() => load(session));
        else if (mayBeNews) later(() => loadOnce(session));
      },
    };
  });

  useEffect(() => {
    const { data } = supabase.auth.onAuthStateChange(actions.handleAuthEvent);
    const renew = () => void actions.refreshHouse();
    const stopListening = [onRefusal(renew), onFreshnessAsked(renew)];
    const foreground = AppState.addEventListener('change', (state) => {
      if (state === 'active') actions.comeBack();
    });
    actions.start();
    return () => {
      data.subscription.unsubscribe();
      foreground.remove();
      for (const stop of stopListening) stop();
    };
  }, [actions]);

  const retrying = account.status !== 'none' && session !== null;
  useEffect(() => {
    if (!retrying) return;
    const first = setTimeout(() => void actions.retryLoad(), FIRST_RETRY_MS);
    const timer = setInterval(() => void actions.retryLoad(), LOAD_RETRY_MS);
    return () => {
      clearTimeout(first);
      clearInterval(timer);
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
      renewHouse: actions.renewHouse,
      patchProfile: actions.patchProfile,
      signOut: actions.signOut,
    }),
    [session, account, loading, loadedFor, actions],
  );
  return <SessionContext.Provider value={value}>{children}</SessionContext.Provider>;
}

/** What has not changed stays the same object, so that nothing is drawn or loaded again for it. */
const sameIfEqual = <Value,>(known: Value, next: Value): Value =>
  JSON.stringify(known) === JSON.stringify(next) ? known : next;

/** The photos of seats come after their members: until then the known ones stay. */
function withKnownPhotos(members: GroupMemberRecord[], known: GroupMemberRecord[]): GroupMemberRecord[] {
  const photos = new Map(known.map((member) => [member.user_id, member]));
  return members.map((member) => {
    const { seat_photo_url, seat_photo_color } = photos.get(member.user_id) ?? {};
    return seat_photo_url ? { ...member, seat_photo_url, seat_photo_color } : member;
  });
}

const withoutPhotos = (members: GroupMemberRecord[]) =>
  members.map(({ seat_photo_url, seat_photo_color, ...member }) => member);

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
