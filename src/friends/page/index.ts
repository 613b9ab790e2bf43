/** The page of one person, for every route that leads to somebody. */
export { fetchLedgerRowForUser } from '../ledger/direct-ledger-data';
export { fetchFriendNames } from '../ledger/ledger-data';
export { FriendLedgerScreen } from './friend-ledger';
export { LedgerPageToCome } from './friend-row';
