/*
 * Invites people to a house, or only checks an address when the body holds no list of invitees.
 * For a list, answer counts the invitees against the caller's limit, has the database make the
 * invitations and then mails them side by side. Each person gets a result of their own, which
 * tells apart whether the invitation was made and whether its email went out.
 */
import { nameForStrangers } from '../../../src/core/push-events/words.ts';
import { ask, limit } from '../_shared/backend.ts';
import { mailInvitation, pageAddress } from '../_shared/mail.ts';
import { Refusal } from '../_shared/refusal.ts';
import { type Question, serve } from '../_shared/serve.ts';
import { textOf } from '../_shared/values.ts';

type Invited = {
  invite_id: string | null;
  email: string;
  name: string;
  /** None went out in the last day. */
  mail: boolean;
  /** Either has blocked the other. */
  blocked: boolean;
  error: string | null;
};
type Invitations = { house_name: string; inviter_name: string | null; people: Invited[] };

const MOST_AT_ONCE = 20;

serve((question) =>
  answer(question).catch((error) => {
    // The phone shows the sentence of an answer, and takes any other status for a lost connection.
    if (error instanceof Refusal && error.status !== 429) return { error: error.message };
    // A refusal with 429 keeps its status, and a fault that is no Refusal becomes a 500 in
    // serveJson.
    throw error;
  }),
);

async function answer({ caller, body }: Question): Promise<object> {
  const house = { p_caller: caller, p_house: body.houseId };
  if (!Array.isArray(body.invitees)) {
    await limit(`invite check:${caller}`, 60, 3600);
    return ask('svc_invite_check', { ...house, p_email: textOf(body.check) });
  }
  // Checked before the counting below, so a list that is too long uses up none of the day's
  // invitations.
  if (body.invitees.length > MOST_AT_ONCE) {
    throw new Refusal(400, `Invite at most ${MOST_AT_ONCE} people at once.`);
  }
  // Each invitee counts as one, and all are counted before anybody is invited. With 45 of the 50
  // used, a list of ten fails at its sixth person and svc_invite_people does not run.
  for (const _ of body.invitees) await limit(`invite:${caller}`, 50, 86_400);
  const invitations = await ask<Invitations>('svc_invite_people', { ...house, p_people: body.invitees });
  // A mail that fails is caught inside mail and becomes part of that person's result, so it
  // doesn't cost the others theirs.
  return { results: await Promise.all(invitations.people.map((person) => mail(person, invitations))) };
}

async function mail(person: Invited, invitations: Invitations) {
  const { invite_id, email, name, error } = person;
  // Without an error the spread adds no field, so the result has an error key only when there is
  // something to say.
  const result = { email, name, sent: !error, emailed: false, ...(error && { error }) };
  if (error || !person.mail) return result;
  const inviter = nameForStrangers(invitations.inviter_name, 'A housemate');
  const house = nameForStrangers(invitations.house_name, 'their group');
  try {
    await mailInvitation(
      { to: email, blocked: person.blocked },
      `${inviter} invited you to ${house} on Hovi`,
      [
        `${inviter} invited you to join ${house} on Hovi, where housemates share expenses.`,
        `Sign in with this address to accept: ${pageAddress('/house-invites')}`,
        'The invitation lasts 14 days. If you don’t know them, ignore this mail.',
      ],
    );
    // Somebody blocked gets this far too: mailInvitation returns without sending, and the result
    // says emailed all the same, so that the inviter sees no difference.
    await ask('svc_mailed', { p_kind: 'group', p_id: invite_id });
    return { ...result, emailed: true };
  } catch (fault) {
    console.error(fault);
    return { ...result, emailError: 'The email didn’t go out. They can still find the invite in Hovi.' };
  }
}
