import { HouseTab } from '@/house/house-tab/house-tab';

export default HouseTab;
