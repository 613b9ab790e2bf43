import { TRAVEL_LAUNCHED } from '@/core/flags/launch';
import { parked } from '@/shell/fallback/parked';
import { TripsIntro } from '@/stories/intros/trips-intro';

export default parked(TRAVEL_LAUNCHED, TripsIntro);
