/*
 * Serves the trip intro, wrapped by `parked` under the travel flag.
 */
import { TRAVEL_LAUNCHED } from '@/core/flags/launch';
import { parked } from '@/shell/fallback/parked';
import { TripIntro } from '@/stories/intros/trip-intro';

export default parked(TRAVEL_LAUNCHED, TripIntro);
