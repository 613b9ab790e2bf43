/*
 * Serves one trip's page, wrapped by `parked` under the travel flag.
 */
import { TRAVEL_LAUNCHED } from '@/core/flags/launch';
import { parked } from '@/shell/fallback/parked';
import { Trip } from '@/trips/page/trip';

export default parked(TRAVEL_LAUNCHED, Trip);
