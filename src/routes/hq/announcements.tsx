import { HqAnnouncements } from '@/feedback/hq/hq-announcements';

export default HqAnnouncements;
