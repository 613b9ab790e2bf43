import type { Session } from '@supabase/supabase-js';
import { createContext, type ReactNode, useContext, useEffect, useMemo, useState } from 'react';
import { supabase } from '@/core/backend/client';
import { onRefusal } from '@/core/backend/refusals';
import { onFreshnessAsked } from '@/core/data/data-changed';
import type { GroupMemberRecord, GroupRecord, ProfileRecord } from '@/core/records';
import { onComingBack } from '@/platform/app-front';
import { atMostEvery } from '@/platform/timers';
import { NO_ACCOUNT } from './account';
import { createSessionKeeper } from './session-keeper';

const LOAD_RETRY_MS = 30_000;
/** One lost answer is soon made good: somebody who has just got a house would be asked to set one up. */
const FIRST_RETRY_MS = 2000;
/** A backend that refuses whatever this app asks is not asked the more for it. */
const REFUSAL_PAUSE_MS = 30_000;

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
  /** It failed since the backend doesn't let this app read the account any more. */
  loadRefused: boolean;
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
  loadRefused: false,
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
  const [keeper] = useState(() =>
    createSessionKeeper({ setSession, setAccount, setLoadedFor, onLoaded: () => setLoading(false) }),
  );

  useEffect(() => {
    const { data } = supabase.auth.onAuthStateChange(keeper.handleAuthEvent);
    const renew = () => void keeper.refreshHouse();
    const renewal = atMostEvery(REFUSAL_PAUSE_MS, renew);
    const stopListening = [
      onRefusal(renewal.request),
      renewal.cancel,
      onFreshnessAsked(renew),
      onComingBack(() => keeper.comeBack()),
    ];
    keeper.start();
    return () => {
      data.subscription.unsubscribe();
      for (const stop of stopListening) stop();
    };
  }, [keeper]);

  const retrying = account.status !== 'none' && session !== null;
  useEffect(() => {
    if (!retrying) return;
    const first = setTimeout(() => void keeper.retryLoad(), FIRST_RETRY_MS);
    const timer = setInterval(() => void keeper.retryLoad(), LOAD_RETRY_MS);
    return () => {
      clearTimeout(first);
      clearInterval(timer);
    };
  }, [retrying, keeper]);

  const value = useMemo(
    (): SessionContextValue => ({
      session,
      profile: account.profile,
      house: account.house,
      members: account.members,
      isAppAdmin: account.isAppAdmin,
      loadFailed: account.status === 'unknown' || account.status === 'refused',
      loadRefused: account.status === 'refused',
      loading,
      loadedFor,
      retryLoad: keeper.retryLoad,
      refreshHouse: keeper.refreshHouse,
      renewHouse: keeper.renewHouse,
      patchProfile: keeper.patchProfile,
      signOut: keeper.signOut,
    }),
    [session, account, loading, loadedFor, keeper],
  );
  return <SessionContext.Provider value={value}>{children}</SessionContext.Provider>;
}
