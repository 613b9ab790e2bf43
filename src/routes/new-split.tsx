import { SPLIT_BILLS_LAUNCHED } from '@/core/flags/launch';
import { parked } from '@/shell/fallback/parked';
import { ScreenToCome } from '@/shell/fallback/screen-to-come';

export default parked(SPLIT_BILLS_LAUNCHED, ScreenToCome);
