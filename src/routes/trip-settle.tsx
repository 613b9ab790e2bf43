/*
 * Serves settling up a trip, wrapped by `parked` under the travel flag.
 */
import { TRAVEL_LAUNCHED } from '@/core/flags/launch';
import { TripSettle } from '@/settle/trip/trip-settle';
import { parked } from '@/shell/fallback/parked';

export default parked(TRAVEL_LAUNCHED, TripSettle);
