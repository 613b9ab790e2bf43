/*
 * Serves the trip settings, wrapped by `parked` under the travel flag.
 */
import { TRAVEL_LAUNCHED } from '@/core/flags/launch';
import { parked } from '@/shell/fallback/parked';
import { TripSettings } from '@/trips/settings/trip-settings';

export default parked(TRAVEL_LAUNCHED, TripSettings);
