import { settleWithin } from '@/core/settle-within';
import { createSignal } from '@/platform/signal';

const ended = createSignal();

/**
 * Whatever keeps something of its user outside a screen forgets it here. It runs at every end of a session: signing
 * out on this phone, in another tab or on another phone, and when the account is deleted.
 */
export const whenSessionEnds = ended.listen;
export const sessionEnded = ended.raise;

const unfinished = new Set<() => Promise<unknown>>();

/** For what can only be done while its user is signed in: signing out on this phone waits for it a moment. */
export const beforeSigningOut = (finish: () => Promise<unknown>): void => void unfinished.add(finish);

export const finishBeforeSigningOut = (longestMs: number): Promise<unknown> =>
  settleWithin<unknown>(Promise.allSettled([...unfinished].map((finish) => finish())), longestMs, null);
