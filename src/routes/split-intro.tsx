import { SPLIT_BILLS_LAUNCHED } from '@/core/flags/launch';
import { parked } from '@/shell/fallback/parked';
import { SplitsIntro } from '@/stories/intros/splits-intro';

export default parked(SPLIT_BILLS_LAUNCHED, SplitsIntro);
