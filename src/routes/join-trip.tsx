import { TRAVEL_LAUNCHED } from '@/core/flags/launch';
import { parked } from '@/shell/fallback/parked';
import { ScreenToCome } from '@/shell/fallback/screen-to-come';

export default parked(TRAVEL_LAUNCHED, ScreenToCome);
