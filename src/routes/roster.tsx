import { RosterBoard } from '@/routines/rosters/roster-board';

export default RosterBoard;
