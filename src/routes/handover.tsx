import { Handover } from '@/house/assets/handover';

export default Handover;
