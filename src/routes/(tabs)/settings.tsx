import { Settings } from '@/account/settings/settings';

export default Settings;
