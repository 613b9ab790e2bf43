/** Splitting bills with friends, and choosing the people for it. */
export {
  fetchPendingEmailFriendIds,
  inviteToLedgerByEmail,
  ledgerEmailInviteErrorMessage,
} from '@/friends/picker/email-invitations';
export { PersonPicker, type PersonPickerProps } from '@/friends/picker/person-picker';
export type { FoundPerson, PickerPerson } from '@/friends/picker/picker-rules';
export { type FriendSplitInput, friendSplit } from './engine/friend-split';
export { plainLine } from './engine/split-lines';
export { markSplitsIntroSeen, noteSplitsIntroAsked } from './splits-intro';
