import { TRAVEL_LAUNCHED } from '@/core/flags/launch';
import { parked } from '@/shell/fallback/parked';
import { Travel } from '@/trips/list/travel';

export default parked(TRAVEL_LAUNCHED, Travel);
