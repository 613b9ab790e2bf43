import { RosterDetail } from '@/routines/rosters/roster-detail';

export default RosterDetail;
