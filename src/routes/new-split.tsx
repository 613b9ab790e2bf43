import { SPLIT_BILLS_LAUNCHED } from '@/core/flags/launch';
import { parked } from '@/shell/fallback/parked';
import { NewSplit } from '@/splits/new/new-split';

export default parked(SPLIT_BILLS_LAUNCHED, NewSplit);
