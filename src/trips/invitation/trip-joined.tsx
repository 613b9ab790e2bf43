/*
 * Loads the ticket of a trip that somebody has just joined and shows the welcome for it, with a
 * spinner until then. Without a usable id it shows the not-found page, and if no ticket can be had
 * it goes on to the trip's own page. Once a ticket is there, the intro is marked as seen.
 */
import { router, useLocalSearchParams } from 'expo-router';
import { useEffect, useState } from 'react';
import { ActivityIndicator, View } from 'react-native';
import { recordId } from '@/core/backend/record-id';
import { markTripsIntroSeen } from '@/core/flags/trips-intro';
import { useSession } from '@/core/session/session-provider';
import { NotFound } from '@/shell/fallback/not-found';
import { colors } from '@/ui';
import { fetchTicket } from './fetch-ticket';
import type { TripTicket } from './ticket';
import { TripYoureIn } from './trip-youre-in';

/** After the first trip that somebody has joined. */
export function TripJoined() {
  const tripId = recordId(useLocalSearchParams().id);
  const { session, profile, patchProfile } = useSession();
  const me = session?.user.id ?? null;
  const [ticket, setTicket] = useState<TripTicket | null>(null);
  const [opening, setOpening] = useState(false);

  useEffect(() => {
    if (!tripId) return;
    // Turned off by the cleanup, so that an answer for an earlier trip or user, or one that comes
    // after leaving, neither sets the ticket nor changes the route.
    let current = true;
    fetchTicket(tripId, me)
      .catch(() => null)
      .then((fetched) => {
        if (!current) return;
        if (fetched) setTicket(fetched);
        // The trip's own page says what is the matter.
        else router.replace(`/trip/${tripId}`);
      });
    return () => {
      current = false;
    };
  }, [tripId, me]);

  // A plain boolean for the effect below: a ticket fetched anew does not mark the intro again, and
  // a first fetch that fails leaves it unmarked.
  const shown = ticket !== null;
  useEffect(() => {
    if (!shown) return;
    // It tells all that there is to know: the next trip opens without it.
    patchProfile({ trips_intro_seen: true });
    markTripsIntroSeen().catch(() => {});
  }, [shown, patchProfile]);

  if (!tripId) return <NotFound />;
  if (!ticket) {
    return (
      <View style={{ flex: 1, justifyContent: 'center', backgroundColor: colors.bg }}>
        <ActivityIndicator color={colors.accent} />
      </View>
    );
  }
  return (
    <TripYoureIn
      ticket={ticket}
      me={{ id: me ?? 'you', name: profile?.name?.trim() || 'You', avatarUrl: profile?.avatar_url ?? null }}
      opening={opening}
      onOpen={() => {
        setOpening(true);
        router.replace(`/trip/${ticket.id}`);
      }}
    />
  );
}
