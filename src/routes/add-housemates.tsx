import { AddHousemates } from '@/house/invitations/add-housemates';

export default AddHousemates;
