import { Presence } from '@/routines/away/presence';

export default Presence;
