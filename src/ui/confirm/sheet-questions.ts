/*
 * Holds the wording of the questions that a bottom sheet asks, each under an id that the catalogue
 * merges with the typed and undoable ones. The helpers destructive and neutral set the tone; the
 * texts are fixed or made from the context when a question is resolved. By then gaps are filled: a
 * missing name is blank, a count 0, a flag false and the group a house, so a caller has to pass
 * whatever a text can't do without. A question without dismiss gets “Cancel”. Where card is set,
 * one still appears only if the context brings it.
 */
import { plural, sentence } from '@/money/text';
import { destructive, neutral } from './entry';
import { moneyToCome } from './typed-questions';

/** Steps that are asked in a bottom sheet. */
export const sheetQuestions = {
  'expense.delete': destructive({
    card: true,
    title: 'Delete this expense?',
    // The amount is what comes off one person's share, already formatted, and not the total of the
    // expense. When it is blank, the text speaks of shares in general and names the group type
    // instead.
    body: ({ amount, groupType }) =>
      amount
        ? `${amount} comes off each person’s share.`
        : `Everyone’s share of it comes off their balance in this ${groupType}.`,
    action: 'Delete',
    dismiss: 'Keep it',
    toast: 'Expense deleted',
  }),
  'expense.deleteMany': destructive({
    card: true,
    title: ({ count }) => `Delete ${count} expenses?`,
    body: ({ groupType }) => `Everyone’s shares of them come off their balances in this ${groupType}.`,
    action: 'Delete',
    dismiss: 'Keep them',
    // The noun follows the count: 1 gives “1 expense deleted”, 3 gives “3 expenses deleted”.
    toast: ({ count }) => `${plural(count, 'expense')} deleted`,
  }),
  'expense.approveDelete': destructive({
    card: true,
    title: 'Delete this expense?',
    body: ({ name }) => `${name} asked. Everyone’s share comes off their balance.`,
    action: 'Delete',
    dismiss: 'Keep it',
  }),
  'iou.delete': destructive({
    card: true,
    title: 'Delete this entry?',
    body: ({ name }) => `Your balance with ${name} goes back to what it was without it.`,
    action: 'Delete',
    dismiss: 'Keep it',
  }),
  'iou.writeOff': destructive({
    card: true,
    title: 'Write off this balance?',
    // The template has no full stop after the name: it has to come from sentence, while the space
    // before the second sentence is written here.
    body: ({ name }) =>
      `${sentence(`It comes off your balance with ${name}`)} Their own record doesn’t change.`,
    action: 'Write off',
    dismiss: 'Keep it',
  }),
  'expense.discard': destructive({
    title: 'Discard this expense?',
    body: 'What you’ve entered won’t be saved.',
    action: 'Discard',
    dismiss: 'Keep editing',
  }),
  // The flag: the earlier expense has the same photo, and not only the same till time.
  'expense.duplicate': neutral({
    title: 'Already added?',
    // With the flag the text ends in “has the same photo.”, without it in “has the same till
    // time.” The dismiss button says “See it”, which promises more than closing, so a caller has
    // to tell the button from a closed sheet; ConfirmSheet takes onDismissButton for that.
    body: ({ detail, amount, name, flag }) =>
      `“${detail}”, ${amount}, was added by ${name} and has the same ${flag ? 'photo' : 'till time'}.`,
    action: 'Add anyway',
    dismiss: 'See it',
  }),
  'expense.onPhone': neutral({
    title: 'Already added?',
    body: ({ detail, amount }) =>
      `You’ve logged “${detail}”, ${amount}, on this phone. It shows everywhere once you’re online.`,
    action: 'Add anyway',
    dismiss: 'Keep editing',
  }),
  'split.discard': destructive({
    title: 'Discard this split?',
    body: 'The bill and its split won’t be saved.',
    action: 'Discard',
    dismiss: 'Keep editing',
  }),
  'changes.discard': destructive({
    title: 'Discard changes?',
    body: 'Your edits won’t be saved.',
    action: 'Discard',
    dismiss: 'Keep editing',
  }),
  'scan.discard': destructive({
    title: 'Discard this receipt?',
    body: 'The scan and your changes to its items won’t be saved.',
    action: 'Discard',
    dismiss: 'Keep editing',
  }),
  'scan.retake': destructive({
    title: 'Retake the photo?',
    body: 'The items read from this receipt are cleared.',
    action: 'Retake',
    dismiss: 'Keep editing',
  }),
  'split.scanReplace': destructive({
    title: 'Scan a receipt?',
    body: 'What it reads replaces the amount you typed.',
    action: 'Scan receipt',
    dismiss: 'Keep mine',
  }),
  'member.remove': destructive({
    card: true,
    title: ({ name }) => `Remove ${name}?`,
    body: 'They’ll be notified, and need a new invite to rejoin.',
    action: 'Remove',
    dismiss: 'Keep them',
  }),
  'placeholder.remove': destructive({
    card: true,
    title: ({ name }) => `Remove ${name}?`,
    // A missing group type reads as “house”, so a caller in a trip must pass it.
    body: ({ groupType }) => `Their past expenses stay in this ${groupType}’s records.`,
    action: 'Remove',
    dismiss: 'Keep them',
  }),
  'trip.delete': destructive({
    card: true,
    title: 'Delete this trip?',
    body: 'It’s gone for everyone on it.',
    action: 'Delete',
    dismiss: 'Keep it',
  }),
  'split.undo': destructive({
    card: true,
    title: 'Undo this split?',
    // Here detail is the person in “your ledger with …”. When it is blank there are no ledger
    // lines to speak of, and the fixed text stands in.
    body: ({ detail }) =>
      detail
        ? sentence(`Its lines come out of your ledger with ${detail}`)
        : 'Nothing but the bill is left of it.',
    action: 'Undo split',
    dismiss: 'Keep it',
  }),
  'photo.remove': destructive({
    card: true,
    title: 'Remove the photo?',
    body: ({ groupType }) => `It’s deleted for everyone in this ${groupType}.`,
    action: 'Remove',
    dismiss: 'Keep it',
  }),
  'admin.remove': neutral({
    title: ({ name }) => `Remove ${name} as admin?`,
    body: 'They stay a member, without the admin tools.',
    action: 'Remove admin',
    dismiss: 'Keep them',
  }),
  'avatar.remove': destructive({
    card: true,
    title: 'Remove your photo?',
    body: 'Friends and housemates see your initials instead.',
    action: 'Remove',
    dismiss: 'Keep it',
  }),
  // The flag: the friend shares the ledger.
  'friend.remove': destructive({
    card: true,
    title: ({ name }) => `Remove ${name}?`,
    body: ({ name, flag }) =>
      flag
        ? `Your copy of the shared ledger is deleted. ${name} keeps theirs.`
        : 'Their ledger goes too, with every entry and screenshot.',
    action: 'Remove',
    dismiss: 'Keep them',
  }),
  'friendship.remove': destructive({
    card: true,
    title: ({ name }) => `Remove ${name}?`,
    body: 'You can add each other again later.',
    action: 'Remove',
    dismiss: 'Keep them',
  }),
  // The flag: there is a shared ledger.
  'user.block': destructive({
    title: ({ name }) => `Block ${name}?`,
    // A missing flag gives the text for no shared ledger, so a caller has to know about the ledger
    // before it asks, or the user isn't told that it turns private.
    body: ({ flag }) =>
      flag
        ? 'They can’t find or add you. Your shared ledger turns private, and they’re told only that.'
        : 'They can’t find you, add you or see your card, and aren’t told.',
    action: 'Block',
  }),
  'absence.delete': destructive({
    card: true,
    title: 'Delete this absence?',
    body: 'Bills from here on won’t count it.',
    action: 'Delete',
    dismiss: 'Keep it',
  }),
  'alert.remove': destructive({
    card: true,
    title: 'Remove this alert?',
    body: 'It comes down for everyone in the house.',
    action: 'Remove',
    dismiss: 'Keep it',
  }),
  'roster.remove': destructive({
    card: true,
    title: 'Remove this roster?',
    body: 'It’s gone for everyone in the house.',
    action: 'Remove',
    dismiss: 'Keep it',
  }),
  'trip.leave': neutral({
    title: 'Leave this trip?',
    // The result of moneyToCome is empty or starts with its own space, so none is written before
    // it. A toCome of “$40.00” without inLedger adds “$40.00 is still to come from settle-ups, and
    // leaving won’t settle it.” Neither amount nor owed is read here.
    body: (context) => `You’ll need a new invite to come back.${moneyToCome(context)}`,
    action: 'Leave',
    dismiss: 'Stay',
  }),
  'expense.askDelete': neutral({
    card: true,
    title: 'Ask to delete this?',
    // The names come as one ready text that doesn't tell how many they are, so manyApprovers has
    // to agree with it. True ends the text in “only if one of them agrees”, false in “only if they
    // agree”.
    body: ({ approvers, manyApprovers }) =>
      `${approvers} will be asked. It’s deleted only if ${manyApprovers ? 'one of them agrees' : 'they agree'}.`,
    action: 'Ask',
    dismiss: 'Keep it',
  }),
  'photo.askRemove': neutral({
    title: 'Ask to remove the photo?',
    body: ({ approvers }) => `${approvers} will be asked.`,
    action: 'Ask',
    dismiss: 'Keep it',
  }),
  'edit.send': neutral({
    title: 'Send this change?',
    // Several approvers give “until one of Sam and Ana approves”, a single one “until Sam
    // approves”. The verb stays singular in both, since one approval is enough.
    body: ({ approvers, manyApprovers }) =>
      `Nothing changes until ${manyApprovers ? 'one of ' : ''}${approvers} approves.`,
    action: 'Send request',
    dismiss: 'Keep editing',
  }),
  'edit.approve': neutral({
    title: 'Approve this change?',
    body: ({ groupType, name }) => `It applies for everyone in this ${groupType}, and ${name} is told.`,
    action: 'Approve',
  }),
  'request.reject': neutral({
    title: 'Decline this request?',
    body: ({ name }) => `Nothing changes. ${name} is told and can ask again.`,
    action: 'Decline',
  }),
  'request.withdraw': neutral({
    title: 'Withdraw your request?',
    body: 'It closes with nothing changed.',
    action: 'Withdraw',
    dismiss: 'Keep it',
  }),
  'invite.decline': neutral({
    title: 'Decline this invite?',
    // Without a name there is no body at all: undefined makes the panel leave the paragraph out,
    // where the template would start with a gap.
    body: ({ name }) => (name ? `${name} will see you said no, and can invite you again.` : undefined),
    action: 'Decline',
  }),
  'friendRequest.decline': neutral({
    title: ({ name }) => `Decline ${name}?`,
    body: 'They can ask again later.',
    action: 'Decline',
  }),
  'friendRequest.cancel': neutral({
    title: 'Cancel your request?',
    // The default “Cancel” next to “Cancel request” would leave it open which button does what,
    // hence a dismiss text of its own.
    body: ({ name }) => `${name} won’t see it any more.`,
    action: 'Cancel request',
    dismiss: 'Keep it',
  }),
  // The flag: there is a network, without which the other devices stay signed in.
  'auth.signOut': neutral({
    title: 'Sign out of Hovi?',
    // Two independent choices are joined: the flag puts a sentence in front, which ends in its own
    // space, and the count picks what follows. With the flag and a count of 2, “2 expenses you
    // logged didn’t get through yet” comes after the words on devices, and the rest says “them”; a
    // count of 0 gives “You can sign back in any time.”
    body: ({ count, flag }) =>
      `${flag ? 'This signs you out on all your devices. ' : ''}${
        count
          ? `${plural(count, 'expense')} you logged didn’t get through yet. Nobody else sees ${count === 1 ? 'it' : 'them'} until you sign in on this phone again.`
          : 'You can sign back in any time.'
      }`,
    action: 'Sign out',
  }),
  'auth.signOutOthers': neutral({
    title: 'Sign out other devices?',
    body: 'This phone stays signed in.',
    action: 'Sign them out',
  }),
  'trip.recalculate': neutral({
    title: 'Recalculate the trip?',
    body: 'Everything logged on the trip is split again. Payments already marked stay.',
    action: 'Recalculate',
  }),
  'settlement.reopen': destructive({
    title: 'Reopen this period?',
    // Noun and verb both follow the count: 1 gives “1 payment already marked paid still counts”, 2
    // gives “2 payments already marked paid still count”. A count of 0, which is also what a
    // missing one becomes, gives the other text.
    body: ({ count }) =>
      count > 0
        ? `${plural(count, 'payment')} already marked paid still ${count === 1 ? 'counts' : 'count'}. Settle again to work out who pays whom.`
        : 'Its expenses can be changed again. Settle again to work out who pays whom.',
    action: 'Reopen',
  }),
  'trip.reopen': neutral({
    title: 'Reopen this trip?',
    body: 'Everyone can add expenses again.',
    action: 'Reopen',
  }),
  'placeholder.absorb': neutral({
    title: ({ name }) => `Take ${name}’s share?`,
    body: 'Everything logged against them becomes yours, for good.',
    action: 'Take their share',
  }),
  // The flag: the balance is zero.
  'ledger.unlink': neutral({
    title: 'Stop sharing this ledger?',
    // A missing flag reads as a balance that carries over, so a caller has to pass true for a zero
    // balance.
    body: ({ name, flag }) =>
      flag
        ? `You’re square, so nothing carries over. ${name} is told.`
        : `Your balance carries over to a private ledger. ${name} is told.`,
    action: 'Stop sharing',
    dismiss: 'Keep sharing',
  }),
  'user.unblock': neutral({
    title: ({ name }) => `Unblock ${name}?`,
    body: 'They can find you and add you again.',
    action: 'Unblock',
  }),
  'announce.send': neutral({ title: 'Send to everyone?', body: ({ detail }) => detail, action: 'Send' }),
  'address.saveTyped': neutral({
    title: 'Not found on the map',
    body: 'Save it as typed, and the house page shows it without a pin.',
    action: 'Save as typed',
    dismiss: 'Keep editing',
  }),
  'housemate.inviteFromOtherHouse': neutral({
    title: 'They’re in another house',
    // The groupName is the house that the person would move to, and not the one they live in now.
    body: ({ name, groupName }) => `${name} moves to ${groupName} only if they accept.`,
    action: 'Add to list',
  }),
  'scan.shareConsent': neutral({
    title: 'Help Hovi read receipts?',
    body: 'Send this photo, what Hovi read and your fixes to Orvik Studio, never who paid. Change it in Settings.',
    action: 'Yes, send them',
    dismiss: 'Not now',
  }),
  'app.update': neutral({
    title: 'Update Hovi?',
    body: 'A new version of Hovi is available.',
    action: 'Update',
    dismiss: 'Not now',
  }),
};
