import { ChangeEmail } from '@/account/email/change-email';

export default ChangeEmail;
