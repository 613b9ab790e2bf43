import { Talk } from '@/messages/inbox/talk';

export default Talk;
