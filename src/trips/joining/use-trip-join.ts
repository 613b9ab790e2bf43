/*
 * Keeps the entered code, looks up its trip and joins it. Each change of the code starts a lookup,
 * whose answer is stored with the code it belongs to and ignored for any other. Preview, error and
 * busy are derived from that answer on each render, so they can't drift apart. join then either
 * repeats a lost lookup, opens a trip they are on already, or joins and moves on.
 */
import { type Href, router } from 'expo-router';
import { useEffect, useState } from 'react';
import { previewTripInvite, type TripInvitePreview } from '@/core/invitations/group-previews';
import { codeFieldValue, inviteCodeFromText, normaliseInviteCode } from '@/core/invitations/join-codes';
import {
  isFirstTripJoin,
  joinTripByCode,
  TRIP_JOIN_ERROR,
  tripJoinErrorMessage,
  tripJoinedPath,
} from '@/core/invitations/joining';
import { codeOf, isRefusal } from '@/core/problems';
import { notifyJoined } from '@/core/push/notify';
import { useSession } from '@/core/session/session-provider';
import { useInFront } from '@/shell/navigation/leave';
import { useOneAtATime } from '@/ui/base/use-one-at-a-time';

/** A code without eight characters may still become one that exists. */
const previewErrorMessage = (error: unknown, code: string) =>
  code.length < 8 && codeOf(error) === TRIP_JOIN_ERROR.NOT_FOUND
    ? 'No trip has that code. Check it, or keep typing if yours has eight.'
    : tripJoinErrorMessage(error);

/**
 * The code is kept beside the result so that an answer can be matched with what the field holds
 * now.
 */
type Found = {
  code: string;
  preview: TripInvitePreview | null;
  error: string | null;
  /** Nobody could say: the next press looks the code up again. */
  lost?: boolean;
};

/** The code that is being entered, the trip behind it, and joining that. */
export function useTripJoin(startText: string | undefined) {
  const userId = useSession().session?.user.id;
  // Read once, at the first render; a later change of startText doesn't overwrite what was typed.
  const [text, setText] = useState(() => inviteCodeFromText(startText) ?? '');
  const [scanned, setScanned] = useState(false);
  const [notOurs, setNotOurs] = useState(false);
  const [found, setFound] = useState<Found | null>(null);
  // Its value means nothing in itself. Raising it makes the effect run again for an unchanged
  // code.
  const [tries, setTries] = useState(0);
  const { busy: joining, oneAtATime } = useOneAtATime();
  const inFront = useInFront();

  const code = normaliseInviteCode(text);
  // biome-ignore lint/correctness/useExhaustiveDependencies: each further try asks again
  useEffect(() => {
    if (!code) return;
    let current = true;
    previewTripInvite(code).then(
      (preview) => current && setFound({ code, preview, error: null }),
      (error) =>
        current &&
        setFound({
          code,
          preview: null,
          error: previewErrorMessage(error, code),
          lost: !isRefusal(error),
        }),
    );
    // Runs when the code changes or the sheet goes, so a slow answer to an earlier code can't
    // replace a newer one.
    return () => {
      current = false;
    };
  }, [code, tries]);
  // An answer counts for its own code only.
  const answer = code && found?.code === code ? found : null;
  const preview = answer?.preview ?? null;

  /** Whoever has closed the sheet meanwhile is about something else. */
  const open = (path: string) => {
    // The check happens when the path is opened, not when the join began, since the sheet may have
    // been left in between.
    if (inFront()) router.replace(path as Href);
  };

  async function join(): Promise<void> {
    // A lookup that failed without a refusal makes this press a new lookup, not a join. Clearing
    // found shows the button as busy until the answer is there.
    if (answer?.lost) {
      setFound(null);
      setTries((count) => count + 1);
      return;
    }
    if (!preview || !code) return;
    const { group_id: tripId } = preview;
    if (preview.is_member) return router.replace(`/trip/${tripId}`);
    await oneAtATime(async () => {
      try {
        // Started before the join, so that the join doesn't have to wait for it, and awaited only
        // when the path is chosen.
        const first = isFirstTripJoin();
        await joinTripByCode(code, scanned ? 'qr' : 'code');
        if (userId) notifyJoined(tripId, userId);
        open(tripJoinedPath(tripId, await first));
      } catch (error) {
        // Being a member already is what they wanted, so it opens the trip instead of showing an
        // error.
        if (codeOf(error) === TRIP_JOIN_ERROR.ALREADY_MEMBER) open(`/trip/${tripId}`);
        else {
          // A refusal drops the preview, which disables the button. After other failures, such as
          // a lost connection, the preview stays and the next press tries to join again.
          const stays = isRefusal(error) ? null : preview;
          setFound({ code, preview: stays, error: tripJoinErrorMessage(error) });
        }
      }
    });
  }

  return {
    text,
    preview,
    error: notOurs ? 'That link isn’t a Hovi invite.' : (answer?.error ?? undefined),
    canPress: preview !== null || answer?.lost === true,
    busy: joining || (code !== null && !answer),
    join,
    // Returns early when the code stays the same: clearing the answer would lose it for good, as
    // the effect only asks again for a changed code or a further try.
    enter(typed: string, fromScan = false): void {
      const next = codeFieldValue(typed);
      if (next.code === text && !next.notOurs) return;
      setText(next.code);
      setNotOurs(next.notOurs);
      setScanned(fromScan);
      setFound(null);
    },
  };
}
