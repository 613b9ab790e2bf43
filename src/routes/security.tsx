import { Security } from '@/account/security/security';

export default Security;
