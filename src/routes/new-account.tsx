import { NewAccount } from '@/onboarding/new-account';

export default NewAccount;
