import { plainStore } from '@/platform/plain-store';
import { normaliseFriendCode } from './friend-codes';
import { parkedTripCard } from './group-previews';
import { normaliseInviteCode } from './join-codes';

// Codes of links opened while signed out. They wait on the phone until somebody has signed in.

const JOIN_KEY = 'hovi.pendingInvite';
const FRIEND_KEY = 'hovi.pendingFriendInvite';

let joinCode: string | null = null;

/** Parks a join or claim code in place of the one before; a text that is no code changes nothing. */
export async function savePendingInvite(text: string | null | undefined): Promise<void> {
  const code = normaliseInviteCode(text);
  if (!code) return;
  joinCode = code;
  parkedTripCard(code).catch(() => {});
  await plainStore.setItem(JOIN_KEY, code);
}

/** The parked code, which is then no longer parked. */
export async function takePendingInvite(): Promise<string | null> {
  joinCode = null;
  return normaliseInviteCode(await takeOut(JOIN_KEY));
}

export const peekPendingInvite = async () =>
  joinCode ?? normaliseInviteCode(await plainStore.getItem(JOIN_KEY));

export async function clearPendingInvite(): Promise<void> {
  joinCode = null;
  await plainStore.removeItem(JOIN_KEY);
}

/** The same for the code of a friend's invitation. */
export async function savePendingFriendInvite(text: string | null | undefined): Promise<void> {
  const code = normaliseFriendCode(text);
  if (code) await plainStore.setItem(FRIEND_KEY, code);
}

export const takePendingFriendInvite = async () => normaliseFriendCode(await takeOut(FRIEND_KEY));

/** For a code that has served: whoever opened its link again meanwhile is not led to it once more. */
export async function forgetServedInvite(code: string): Promise<void> {
  const parked = await peekPendingInvite().catch(() => null);
  if (parked !== null && parked === normaliseInviteCode(code)) await clearPendingInvite().catch(() => {});
}

async function takeOut(key: string): Promise<string | null> {
  const stored = await plainStore.getItem(key);
  if (stored !== null) await plainStore.removeItem(key);
  return stored;
}

let tripInviteHeld = false;

/** While the screens for a trip's guest are up, the gate leaves the user's other invitations alone. */
export function holdTripInviteFlow(held: boolean): void {
  tripInviteHeld = held;
}
export const tripInviteFlowHeld = () => tripInviteHeld;
