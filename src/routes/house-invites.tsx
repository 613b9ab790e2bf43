import { HouseInvites } from '@/house/invitations/house-invites';

export default HouseInvites;
