/*
 * Serves the trip invite screen, wrapped by `parked` under the travel flag.
 */
import { TRAVEL_LAUNCHED } from '@/core/flags/launch';
import { parked } from '@/shell/fallback/parked';
import { TripInvite } from '@/trips/inviting/trip-invite';

export default parked(TRAVEL_LAUNCHED, TripInvite);
