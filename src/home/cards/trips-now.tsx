import { router } from 'expo-router';
import { View } from 'react-native';
import type { GroupRecord } from '@/core/records';
import { TripCard, tripProgress } from '@/trips';
import { colors, space, Text } from '@/ui';

/** The trips that run today. */
export function TripsNow({ trips }: { trips: readonly GroupRecord[] }) {
  return (
    <View style={{ gap: space[2] }}>
      <Text variant="micro" color={colors.tripAccent} accessibilityRole="header">
        ON A TRIP
      </Text>
      {trips.map((trip) => (
        <TripCard
          key={trip.id}
          trip={trip}
          compact
          summary={dayOf(trip)}
          onPress={() => router.push(`/trip/${trip.id}`)}
        />
      ))}
    </View>
  );
}

function dayOf(trip: GroupRecord): string {
  const { elapsed, total } = tripProgress(trip);
  return total ? `Day ${elapsed} of ${total}` : `Day ${elapsed}`;
}
