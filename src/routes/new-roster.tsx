import { NewRoster } from '@/routines/rosters/new-roster';

export default NewRoster;
