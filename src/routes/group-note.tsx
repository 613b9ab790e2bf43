import { GroupNote } from '@/house/note/group-note';

export default GroupNote;
