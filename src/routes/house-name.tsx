import { HouseName } from '@/house/settings/house-name';

export default HouseName;
