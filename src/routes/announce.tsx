import { Announce } from '@/messages/announcements/announce';

export default Announce;
