import { NewAlert } from '@/messages/alerts/new-alert';

export default NewAlert;
