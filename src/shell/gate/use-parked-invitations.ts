import { type RefObject, useEffect, useRef, useState } from 'react';
import { fetchMyHouseInvites } from '@/core/invitations/group-invitations';
import {
  peekPendingInvite,
  savePendingFriendInvite,
  savePendingInvite,
  takePendingFriendInvite,
  takePendingInvite,
  tripInviteFlowHeld,
} from '@/core/invitations/parked-codes';
import { openAlone } from '@/shell/navigation/leave';

type Account = {
  /** Null when signed out. */
  userId: string | null;
  loading: boolean;
  accountLoaded: boolean;
  loadUnknown: boolean;
  hasHouse: boolean;
  usernameOwed: boolean;
};

/** Names the state of an account for which its invitations were followed. */
const stateKey = (userId: string, owed: boolean) => (owed ? `${userId}:owed` : userId);

const orNone = <T>(work: Promise<T | null>): Promise<T | null> => work.catch(() => null);

/**
 * After a sign-in, follows the invitations that waited for it: codes of links opened while signed out, and house
 * invitations sent by e-mail. The gate redirects nobody before this has `settled`, nor while `redirected` says
 * that the invitation's screen is still on its way.
 */
export function useParkedInvitations({
  userId,
  loading,
  accountLoaded,
  loadUnknown,
  hasHouse,
  usernameOwed,
}: Account): { settled: boolean; redirected: RefObject<boolean> } {
  const redirected = useRef(false);
  /** Undefined until the app's start is settled, null after a signed-out state. */
  const [followedFor, setFollowedFor] = useState<string | null>();
  /** How it went while the username was owed: a join code is deferred until one is chosen. */
  const [owedRun, setOwedRun] = useState<{ for: string; deferred: boolean } | null>(null);
  const ownRun = owedRun?.for === userId ? owedRun : null;

  if (!loading && !userId) {
    if (owedRun) setOwedRun(null);
    if (followedFor !== null) setFollowedFor(null);
  }
  if (!loading && userId && accountLoaded && followedFor !== userId) {
    const startedWithHouse = hasHouse && followedFor === undefined;
    const doneWhileOwed = !hasHouse && !usernameOwed && ownRun?.deferred === false;
    if (startedWithHouse || doneWhileOwed) setFollowedFor(userId);
  }

  const follow = (path: string) => {
    redirected.current = true;
    openAlone(path);
  };

  const signedInWithHouse =
    !loading && accountLoaded && hasHouse && followedFor !== undefined && followedFor !== userId;
  // biome-ignore lint/correctness/useExhaustiveDependencies: runs once for each sign-in
  useEffect(() => {
    if (!userId || !signedInWithHouse) return;
    void orNone(takePendingInvite()).then((code) => {
      if (code) follow(`/join/${code}`);
      setFollowedFor(userId);
    });
  }, [signedInWithHouse, userId]);

  // biome-ignore lint/correctness/useExhaustiveDependencies: runs once for each state of the account
  useEffect(() => {
    if (loading || !userId || !accountLoaded || hasHouse || loadUnknown) return;
    if (ownRun && (usernameOwed || !ownRun.deferred)) return;
    let cancelled = false;

    const lookForAll = async () => {
      if (usernameOwed) {
        const waiting = await orNone(peekPendingInvite());
        if (cancelled) return;
        if (waiting) {
          setOwedRun({ for: userId, deferred: true });
          setFollowedFor(stateKey(userId, true));
          return;
        }
      }
      const invitations = (await orNone(fetchMyHouseInvites())) ?? [];
      if (cancelled) return;
      // Codes leave the phone's store last, and go back if nobody is left to follow them.
      const [friendCode, joinCode] = await Promise.all([
        orNone(takePendingFriendInvite()),
        orNone(takePendingInvite()),
      ]);
      if (cancelled) {
        await Promise.all([savePendingFriendInvite(friendCode), savePendingInvite(joinCode)]);
        return;
      }
      if (friendCode) follow(`/friend-invite/${friendCode}`);
      else if (joinCode) follow(`/join/${joinCode}`);
      else if (invitations.length && !tripInviteFlowHeld()) follow('/house-invites');
      if (usernameOwed) setOwedRun({ for: userId, deferred: false });
      setFollowedFor(stateKey(userId, usernameOwed));
    };
    lookForAll().catch(() => {
      if (!cancelled) setFollowedFor(stateKey(userId, usernameOwed));
    });
    return () => {
      cancelled = true;
    };
  }, [userId, accountLoaded, hasHouse, loading, usernameOwed, owedRun, loadUnknown]);

  const expected = userId && stateKey(userId, usernameOwed && !hasHouse);
  return { settled: followedFor === expected, redirected };
}
