/** Splitting bills with friends, and choosing the people for it. */
export {
  fetchPendingEmailFriendIds,
  inviteToLedgerByEmail,
  ledgerEmailInviteErrorMessage,
} from './email-invitations';
export { type FriendSplitInput, friendSplit } from './engine/friend-split';
export { plainLine } from './engine/split-lines';
export { PersonPicker, type PersonPickerProps } from './picker/person-picker';
export type { FoundPerson, PickerPerson } from './picker/picker-rules';
export { markSplitsIntroSeen, noteSplitsIntroAsked } from './splits-intro';
