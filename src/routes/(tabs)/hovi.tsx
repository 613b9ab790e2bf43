import { Hovi } from '@/feedback/product/hovi';

export default Hovi;
