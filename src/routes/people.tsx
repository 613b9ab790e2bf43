import { People } from '@/account/people/people';

export default People;
