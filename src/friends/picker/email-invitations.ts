import type { Answer } from '@/core/backend/answers';
import { ask } from '@/core/backend/ask';
import { callFunction } from '@/core/backend/call-function';
import { supabase } from '@/core/backend/client';
import { twice } from '@/core/backend/twice';
import { isEmailAddress } from '@/core/invitations/email-address';
import { FRIEND_JOIN_ERROR, friendAddErrorMessage } from '@/core/invitations/friend-codes';
import { codeOf } from '@/core/problems';
import { notifyHouse } from '@/core/push/notify';
import { track } from '@/core/statistics/usage-statistics';
import { emptyRowOf } from '../ledger/ledger-friends';

const normaliseInviteEmail = (text: string | null | undefined) => (text ?? '').trim().toLowerCase();

export const isValidInviteEmail = (text: string | null | undefined) =>
  isEmailAddress(normaliseInviteEmail(text));

/** What became of an invitation to share a ledger. */
export type LedgerEmailInvite = Answer<'invite_to_ledger_by_email'>;

/** Invites somebody who may not be on Hovi yet. The backend's refusal comes through as it is. */
export async function inviteToLedgerByEmail({
  name,
  email,
}: {
  name: string;
  email: string;
}): Promise<LedgerEmailInvite> {
  const invitee = {
    p_name: name.trim(),
    p_email: normaliseInviteEmail(email),
    p_adopt: await emptyRowOf({ name }),
  };
  const answer = await twice(() => ask('invite_to_ledger_by_email', invitee));
  const { invite_id: id, state, send_email } = answer;
  if (id && state === 'invited') {
    // The invitation stands without its e-mail too.
    if (send_email) await sendEmail(id).catch(() => {});
    notifyHouse({ event: 'ledger.invited', id });
    track('invite_sent', { channel: 'email', target: 'ledger', count: 1 });
  } else if (id && state === 'accepted') {
    notifyHouse({ event: 'ledger.accepted', id });
  }
  return answer;
}

const sendEmail = (invite_id: string) => callFunction('ledger-invite-email', { invite_id });

const SENTENCES: Record<string, string> = {
  [FRIEND_JOIN_ERROR.OWN]: 'That’s your own email address.',
  [FRIEND_JOIN_ERROR.ALREADY_LINKED]: 'You already share a ledger with them.',
  WR001: 'That’s a lot of invitations for one day. Try again tomorrow.',
};

export const ledgerEmailInviteErrorMessage = (error: unknown): string =>
  SENTENCES[codeOf(error)] ?? friendAddErrorMessage(error);

/** The user's rows for people with an open invitation by e-mail. */
export async function fetchPendingEmailFriendIds(): Promise<Set<string>> {
  const { data } = await supabase
    .from('personal_invites')
    .select('from_friend')
    .not('to_email', 'is', null)
    .is('accepted_at', null)
    .is('declined_at', null)
    .gt('expires_at', new Date().toISOString())
    .throwOnError();
  return new Set(data.map(({ from_friend }) => from_friend).filter(Boolean));
}
