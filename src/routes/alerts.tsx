import { Alerts } from '@/messages/alerts/alerts';

export default Alerts;
