import { TRAVEL_LAUNCHED } from '@/core/flags/launch';
import { parked } from '@/shell/fallback/parked';
import { TripGuest } from '@/trips/inviting/trip-guest';

export default parked(TRAVEL_LAUNCHED, TripGuest);
