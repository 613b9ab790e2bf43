import { PersonEntries } from '@/settle/entries/person-entries';

export default PersonEntries;
