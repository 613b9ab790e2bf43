/*
 * Hands the given alerts to a slider, along with lookups for short names and photos, and opens the
 * one pressed. It filters nothing, so the caller decides which alerts appear.
 */
import { router } from 'expo-router';
import { useAlertPeople } from './alert-people';
import type { HouseAlertRecord } from './alert-rules';
import { AlertSlider } from './alert-slider';

/** The newest live alerts on Home. */
export function HomeAlerts({ alerts, viewerId }: { alerts: readonly HouseAlertRecord[]; viewerId: string }) {
  const { shortNameOf, photoOf } = useAlertPeople();
  return (
    <AlertSlider
      alerts={alerts}
      viewerId={viewerId}
      nameOf={shortNameOf}
      avatarOf={photoOf}
      label="HOUSE ALERT"
      onPress={({ id }) => router.push(`/alert/${id}`)}
    />
  );
}
