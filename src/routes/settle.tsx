import { SettleTab } from '@/settle/house/settle-tab';

export default SettleTab;
