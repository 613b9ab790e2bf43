import { Inbox } from '@/messages/inbox/inbox';

export default Inbox;
