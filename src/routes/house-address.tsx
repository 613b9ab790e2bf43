import { HouseAddress } from '@/house/address/house-address';

export default HouseAddress;
