/*
 * Builds the questions that need a typed key: four ways of leaving a house, which share one
 * wording, and the deletion of an account. Texts that depend on the context are functions, run
 * only when a question is resolved. Each piece about money is either blank or starts with its own
 * space, so the pieces can be joined directly.
 */
import { type TextContext, typed } from './entry';

/** Steps so grave that the user types a word to confirm them. */
export const typedQuestions = {
  'house.leave': leaving('Leave house'),
  'house.leaveToJoin': leaving('Leave and join', ({ detail }) => `Joining ${detail} moves you out. `),
  'house.leaveForInvite': leaving('Leave and move', ({ detail }) => `Moving to ${detail} takes you out. `),
  'house.leaveToClaim': leaving(
    'Leave and claim',
    ({ detail }) => `Claiming a spot in ${detail} moves you out. `,
  ),
  'account.delete': typed({
    title: 'Delete your account?',
    // Setting inLedger to false makes open money read as not settled by leaving, whatever the
    // caller passed. The detail comes last with no space before it, so a caller's text has to
    // bring its own. A groupName of “The Mill” with a count of 2 gives “The Mill’s and your trips’
    // records”.
    body: (context) =>
      [
        'Your sign-in, name, @username, photo and email are removed for good. Only friends, and people who still have money open with you, keep your name in their own ledger. Signing in again with this email starts a new, empty account.',
        'Every ledger you share with a friend is unlinked first: their balance with you moves onto a line of their own, so what they’re owed doesn’t change, and they’re told. Friends only you could see, friend requests and blocks go with you.',
        `Expenses you paid for stay in ${context.groupName ? `${context.groupName}’s${context.count ? ' and your trips’' : ''}` : 'their group’s'} records under “Former housemate”, with their comments and history, so nobody else’s balance changes. Your receipt photos, inbox and devices are removed.${moneyLeft({ ...context, inLedger: false })}${context.detail}`,
      ].join('\n\n'),
    action: 'Delete account',
    dismiss: 'Keep my account',
    typedKey: 'DELETE',
    typedPrompt: 'Type DELETE to confirm',
  }),
};

/** Leaving the house, for whatever reason. */
function leaving(action: string, reason: (context: TextContext) => string = () => '') {
  return typed({
    title: ({ groupName }) => `Leave ${groupName}?`,
    body: (context) => reason(context) + LEAVE_HOUSE_BASE(context),
    action,
    dismiss: 'Stay',
    // A blank house name can't be confirmed, because typedMatches refuses a blank key.
    typedKey: ({ groupName }) => groupName,
    typedPrompt: 'Type the house name to confirm',
  });
}

function LEAVE_HOUSE_BASE(context: TextContext): string {
  return `You’ll lose access to every expense, receipt and balance in this house. You can only be in one house at a time, and you’ll need a new invite to come back.${moneyLeft(context)}`;
}

const moneyLeft = (context: TextContext) => balanceLeft(context) + moneyToCome(context);

export function moneyToCome({ toCome, inLedger }: Pick<TextContext, 'toCome' | 'inLedger'>): string {
  if (!toCome) return '';
  return ` ${toCome} is still to come from settle-ups${inLedger ? ': you’ll find it in your ledger.' : ', and leaving won’t settle it.'}`;
}

/** The flag: the user owes, and is not owed. */
function balanceLeft({ amount, flag, owed, inLedger, later }: TextContext): string {
  if (!amount) return '';
  if (inLedger) {
    // With owed set, amount is read as what the user owes, and the flag plays no part.
    const money = owed
      ? `You still owe ${amount} and you’re still owed ${owed}`
      : `${flag ? 'You still owe' : 'You’re still owed'} ${amount}`;
    const part = later === 'part' ? ', some of it' : '';
    // An amount of $9.00 without the flag and with later as “all” ends in “in your ledger after
    // the next settle-up.”; “part” puts “, some of it” in between, and without later the sentence
    // stops at the ledger.
    return ` ${money}: you’ll find it in your ledger${part}${later ? ' after the next settle-up' : ''}.`;
  }
  if (owed) return ` You still owe ${amount}, you’re still owed ${owed}, and leaving won’t settle either.`;
  return ` ${flag ? 'You still owe' : 'You’re still owed'} ${amount}, and leaving won’t settle it.`;
}
