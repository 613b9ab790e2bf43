import { TRAVEL_LAUNCHED } from '@/core/flags/launch';
import { parked } from '@/shell/fallback/parked';
import { NewTrip } from '@/trips/start/new-trip';

export default parked(TRAVEL_LAUNCHED, NewTrip);
