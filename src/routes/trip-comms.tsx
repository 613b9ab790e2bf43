import { TRAVEL_LAUNCHED } from '@/core/flags/launch';
import { parked } from '@/shell/fallback/parked';
import { TripComms } from '@/trips/talk/trip-comms';

export default parked(TRAVEL_LAUNCHED, TripComms);
