import { Onboarding } from '@/onboarding/onboarding';

export default Onboarding;
