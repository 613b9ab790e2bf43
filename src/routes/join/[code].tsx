import { JoinByCode } from '@/onboarding/join-link/join-by-code';

export default JoinByCode;
