import { LedgerTab } from '@/friends/ledger-tab/ledger-tab';

export default LedgerTab;
