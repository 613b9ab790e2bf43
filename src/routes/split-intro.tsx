import { SPLIT_BILLS_LAUNCHED } from '@/core/flags/launch';
import { parked } from '@/shell/fallback/parked';
import { SplitIntro } from '@/stories/intros/split-intro';

export default parked(SPLIT_BILLS_LAUNCHED, SplitIntro);
