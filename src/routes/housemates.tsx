import { Housemates } from '@/house/members/housemates';

export default Housemates;
