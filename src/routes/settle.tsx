import { HouseSettle } from '@/settle/house/house-settle';

export default HouseSettle;
