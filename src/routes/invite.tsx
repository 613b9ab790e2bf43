import { Invite } from '@/onboarding/invite/invite';

export default Invite;
