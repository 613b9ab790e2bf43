/*
 * Mails an invitation to share a ledger. The request names just the invitation; the address, the
 * inviter's name and the code come from the database, which is also told who asks. The order
 * matters: svc_mailed is called only once mailInvitation has returned, so a mail that fails is not
 * noted as sent.
 */
import { nameForStrangers } from '../../../src/core/push-events/words.ts';
import { ask } from '../_shared/backend.ts';
import { mailInvitation, pageAddress } from '../_shared/mail.ts';
import { Refusal } from '../_shared/refusal.ts';
import { serve } from '../_shared/serve.ts';

type LedgerMail = { email: string; inviter_name: string | null; code: string; blocked: boolean } | null;

serve(async ({ caller, body: { invite_id } }) => {
  const mail = await ask<LedgerMail>('svc_ledger_mail', { p_caller: caller, p_invite: invite_id });
  if (!mail) throw new Refusal(404, 'There is no invitation to send.');
  const inviter = nameForStrangers(mail.inviter_name, 'A friend');
  const to = { to: mail.email, blocked: mail.blocked };
  await mailInvitation(to, `${inviter} wants to share a ledger with you on Hovi`, [
    `${inviter} keeps track of what you owe each other on Hovi and wants to share that ledger with you.`,
    // The app keeps the code while somebody new signs up, with whichever address.
    `Open this link to accept: ${pageAddress(`/friend-invite/${mail.code}`)}`,
    'The invitation lasts 14 days. If you don’t know them, ignore this mail.',
  ]);
  // Reached for a blocked address as well, where no mail went out, so both cases get the same
  // answer.
  await ask('svc_mailed', { p_kind: 'ledger', p_id: invite_id });
  return { ok: true };
});
