import { TRAVEL_LAUNCHED } from '@/core/flags/launch';
import { ChecklistItemSheet } from '@/routines/checklist/checklist-item';
import { parked } from '@/shell/fallback/parked';

export default parked(TRAVEL_LAUNCHED, ChecklistItemSheet);
