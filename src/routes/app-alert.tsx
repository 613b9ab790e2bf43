import { AppAlertSheet } from '@/shell/alerts/app-alert-sheet';

export default AppAlertSheet;
