import { NewAccount } from '@/welcome/new-account';

export default NewAccount;
