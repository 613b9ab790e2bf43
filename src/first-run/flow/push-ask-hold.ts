import { useEffect } from 'react';
import { needsUsernamePrompt } from '@/core/people/usernames';
import { useSession } from '@/core/session/session-provider';
import { useFlow } from './flow-mode';

/** Nobody is asked for notifications while they sign in and choose their username. */
export function usePushAskHold(): void {
  const { session, profile } = useSession();
  const { effects } = useFlow();
  const signedOut = session === null;
  useEffect(() => {
    if (signedOut) void effects.holdPushAsk();
  }, [signedOut, effects]);

  const settled = profile !== null && !needsUsernamePrompt(profile);
  useEffect(() => {
    if (settled) void effects.releasePushAsk();
  }, [settled, effects]);
}
