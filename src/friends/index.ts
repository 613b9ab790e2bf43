/** The user's personal ledger: who owes whom, outside any house. */
export { useConfirmBlock } from './blocking';
export type { IncomingLedgerInvite, LedgerBalance } from './ledger/ledger-data';
export {
  fetchLedgerInvites,
  fetchLedgerSummary,
  fetchLinkedFriend,
  fetchMyFriends,
} from './ledger/ledger-data';
export { addFriendByAccount, linkHousemate, respondLedgerInvite } from './ledger/ledger-friends';
export { friendNames, heroLabel, personInitials } from './ledger/ledger-people';
export { markLedgerTouched } from './ledger/touched-ledgers';
export { useKnownLedger } from './ledger/use-known-ledger';
export { useLinkedAccounts } from './ledger/use-linked-accounts';
