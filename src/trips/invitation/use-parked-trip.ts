import { useEffect, useState } from 'react';
import { fetchMyGroups } from '@/core/groups/groups';
import { parkedInvitePreview, parkedTripCard, previewTripInvite } from '@/core/invitations/group-previews';
import { JOIN_ERROR, tripJoinErrorMessage } from '@/core/invitations/joining';
import { peekPendingInvite } from '@/core/invitations/parked-codes';
import { codeOf } from '@/core/problems';
import { fetchTicket } from './fetch-ticket';
import { type TripTicket, ticketFromAnonCard, ticketFromHousePreview, ticketFromTripPreview } from './ticket';

/** The welcome screen stays blank this long at most. */
const SIGNED_OUT_WAIT_MS = 2500;
const SIGNED_IN_WAIT_MS = 8000;

/** What the join code that waits on the phone means now. "dead": a trip's that no longer works. */
export type ParkedTripState =
  | { state: 'checking' }
  | { state: 'none' }
  /** Without a code it is a trip that they have joined already. */
  | { state: 'trip'; code: string | null; ticket: TripTicket }
  | { state: 'dead'; code: string; message: string };

type Reader = {
  enabled: boolean;
  signedIn: boolean;
  /** The viewer's user id. */
  me?: string | null;
  /** They have joined a trip already. */
  onTrip?: boolean;
};

export function useParkedTrip({ enabled, signedIn, me = null, onTrip = false }: Reader): ParkedTripState {
  const [parked, setParked] = useState<ParkedTripState>({ state: enabled ? 'checking' : 'none' });
  useEffect(() => {
    if (!enabled) return;
    let current = true;
    void readParked(signedIn, me, onTrip).then((next) => current && setParked(next));
    return () => {
      current = false;
    };
  }, [enabled, signedIn, me, onTrip]);
  return parked;
}

/** Never fails, and leaves the code parked. */
export async function readParked(
  signedIn: boolean,
  me: string | null,
  onTrip = false,
): Promise<ParkedTripState> {
  const code = await peekPendingInvite().catch(() => null);
  if (code) return signedIn ? readSignedIn(code, me) : readSignedOut(code);
  const ticket = onTrip && (await within(fetchJoined(me), SIGNED_IN_WAIT_MS).catch(() => null));
  return ticket ? { state: 'trip', code: null, ticket } : { state: 'none' };
}

async function fetchJoined(me: string | null): Promise<TripTicket | null> {
  const [trip] = await fetchMyGroups('trip');
  return trip ? fetchTicket(trip.id, me) : null;
}

async function readSignedIn(code: string, me: string | null): Promise<ParkedTripState> {
  try {
    const preview = await within(previewTripInvite(code), SIGNED_IN_WAIT_MS);
    return { state: 'trip', code, ticket: ticketFromTripPreview(preview, me) };
  } catch (error) {
    return deadOrNone(code, error);
  }
}

/** Codes of the card's failures after which nothing more can be learnt. */
const FINAL: readonly string[] = [JOIN_ERROR.EXPIRED, JOIN_ERROR.ENDED, JOIN_ERROR.NOT_FOUND, 'WT002'];

async function readSignedOut(code: string): Promise<ParkedTripState> {
  const deadline = Date.now() + SIGNED_OUT_WAIT_MS;
  try {
    const card = await within(parkedTripCard(code), SIGNED_OUT_WAIT_MS);
    return { state: 'trip', code, ticket: ticketFromAnonCard(card) };
  } catch (error) {
    if (FINAL.includes(codeOf(error))) return deadOrNone(code, error);
  }
  try {
    const preview = await within(parkedInvitePreview(code), deadline - Date.now());
    if (preview.group_type !== 'trip') return { state: 'none' };
    return { state: 'trip', code, ticket: ticketFromHousePreview(preview) };
  } catch (error) {
    return deadOrNone(code, error);
  }
}

/** The promise's outcome, unless it takes longer; then a failure without a code. */
function within<Value>(promise: Promise<Value>, ms: number): Promise<Value> {
  return new Promise((resolve, reject) => {
    const timer = setTimeout(() => reject(new Error('Timed out')), Math.max(0, ms));
    promise.then(resolve, reject).finally(() => clearTimeout(timer));
  });
}

function deadOrNone(code: string, error: unknown): ParkedTripState {
  const reason = codeOf(error);
  return reason === JOIN_ERROR.EXPIRED || reason === JOIN_ERROR.ENDED
    ? { state: 'dead', code, message: tripJoinErrorMessage(error) }
    : { state: 'none' };
}
