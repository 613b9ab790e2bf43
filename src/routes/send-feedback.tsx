import { SendFeedback } from '@/feedback/sending/send-feedback';

export default SendFeedback;
