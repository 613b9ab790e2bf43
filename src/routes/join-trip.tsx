import { TRAVEL_LAUNCHED } from '@/core/flags/launch';
import { parked } from '@/shell/fallback/parked';
import { TripJoin } from '@/trips/joining/join-trip';

export default parked(TRAVEL_LAUNCHED, TripJoin);
