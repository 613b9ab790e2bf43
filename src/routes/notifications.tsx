import { NotificationSettings } from '@/messages/notifications/notification-settings';

export default NotificationSettings;
