import { HousemateMenu } from '@/house/members/housemate-menu';

export default HousemateMenu;
