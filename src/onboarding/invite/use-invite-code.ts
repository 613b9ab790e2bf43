import { useEffect, useRef, useState } from 'react';
import { fetchGroup } from '@/core/groups/groups';
import { inviteExpired } from '@/core/invitations/join-codes';
import { rotateInviteCode } from '@/core/invitations/joining';
import type { GroupRecord } from '@/core/records';
import { useSession } from '@/core/session/session-provider';
import { showProblem } from '@/shell/alerts';

/** The house's join code. One that has expired is renewed by itself, once. */
export function useInviteCode(house: GroupRecord) {
  const { refreshHouse } = useSession();
  const [busy, setBusy] = useState(false);
  const code = useRef(house.invite_code);
  useEffect(() => {
    code.current = house.invite_code;
  }, [house.invite_code]);

  /** Brings a new code to the screen. The old one is dead by then and must not pass for a good one. */
  async function showNewCode(old: string | null, loud: boolean): Promise<void> {
    setBusy(true);
    await refreshHouse();
    // The refreshed house arrives with a drawing, a moment after it was fetched.
    for (let tries = 0; code.current === old && tries < 10; tries++) {
      await new Promise((resolve) => setTimeout(resolve, 50));
    }
    setBusy(false);
    if (code.current !== old || !loud) return;
    showProblem({
      title: 'Couldn’t show the new code',
      message: 'There’s a new code, and the old one no longer works.',
      ghost: 'page',
      retry: () => void showNewCode(old, loud),
    });
  }

  async function renew(loud: boolean): Promise<void> {
    const old = house.invite_code;
    setBusy(true);
    try {
      await rotateInviteCode(house.id, !loud);
    } catch (error) {
      setBusy(false);
      if (!loud) return;
      showProblem({
        title: 'Couldn’t get a new code',
        nothingChanged: inviteExpired(house) || 'Your old code still works.',
        ghost: 'page',
        error,
        retry: () => void renew(true),
      });
      return;
    }
    await showNewCode(old, loud);
  }

  const expired = inviteExpired(house);
  // biome-ignore lint/correctness/useExhaustiveDependencies: once each time when the code has expired
  useEffect(() => {
    if (!expired || busy) return;
    const renewByItself = async () => {
      setBusy(true);
      // Somebody else may have renewed and shared it meanwhile.
      const stored = await fetchGroup(house.id).catch(() => null);
      if (stored && inviteExpired(stored)) await renew(false);
      else {
        if (stored) await refreshHouse();
        setBusy(false);
      }
    };
    void renewByItself();
  }, [expired]);

  return { expired, busy, renew: () => void renew(true) };
}
