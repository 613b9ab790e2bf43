/** Choosing people of the ledger, and inviting new ones. */
export {
  fetchPendingEmailFriendIds,
  inviteToLedgerByEmail,
  ledgerEmailInviteErrorMessage,
} from './email-invitations';
export { PersonPicker } from './person-picker';
export { type FoundPerson, foundPerson, type PickerPerson } from './picker-rules';
