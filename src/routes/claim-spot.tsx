import { ClaimSpot } from '@/house/invitations/claim-spot';

export default ClaimSpot;
