import { InviteFriends } from '@/onboarding/invite/invite-friends';

export default InviteFriends;
