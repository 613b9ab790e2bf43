import type { Answer } from '@/core/backend/answers';
import { ask, lookUp } from '@/core/backend/ask';
import { callFunction } from '@/core/backend/call-function';
import { supabase } from '@/core/backend/client';
import { doneOnce } from '@/core/backend/lost-answers';
import { twice } from '@/core/backend/twice';
import { dataChanged } from '@/core/data/data-changed';
import { failureWords, isTooManyRequests, WordedError } from '@/core/problems';
import { drainNotifications, notifyHouse } from '@/core/push/notify';
import { track } from '@/core/statistics/usage-statistics';
import type { Row } from '@/database';

const ANSWERED = 'WI003';

/** An invitation into a house or trip, as its group sees it. */
export type HouseInviteRecord = Pick<
  Row<'house_invites'>,
  | 'id'
  | 'house_id'
  | 'user_id'
  // Null for an account invited inside the app, to which no e-mail can be sent again.
  | 'email'
  // As the inviter gave it.
  | 'name'
  | 'invited_by'
  | 'created_at'
  | 'expires_at'
>;

/** The same invitation as the invited person sees it. */
export type MyHouseInviteRow = Answer<'my_house_invites'>[number];

export type Invitee = { name: string; email: string };

type InviteeCheck = { isSelf: boolean; inThisHouse: boolean; alreadyInvited: boolean };

export type InviteResult = {
  email: string;
  name: string;
  /** The invitation is saved; the person finds it in the app also when no e-mail went out. */
  sent: boolean;
  emailed: boolean;
  emailError?: string;
  error?: string;
};

export const fetchMyHouseInvites = () => lookUp('my_house_invites');

/** The invitations of a group that nobody has answered or cancelled and that still work, newest first. */
export async function fetchOpenInvites(groupId: string): Promise<HouseInviteRecord[]> {
  const { data } = await supabase
    .from('house_invites')
    .select('id, house_id, user_id, email, name, invited_by, created_at, expires_at')
    .eq('house_id', groupId)
    .is('accepted_at', null)
    .is('declined_at', null)
    .is('revoked_at', null)
    .gt('expires_at', new Date().toISOString())
    .order('created_at', { ascending: false })
    .throwOnError();
  return data;
}

/** Invites somebody who has an account. */
export async function inviteUserToGroup(groupId: string, userId: string): Promise<HouseInviteRecord> {
  const invite = await twice(() => ask('invite_user_to_group', { p_group: groupId, p_user: userId }));
  notifyHouse({ event: 'group.invited', id: invite.id });
  track('invite_sent', { channel: 'in_app', count: 1 });
  return invite;
}

/**
 * Invites one after another; a failure doesn't hold up the others. Answers the failures. Among several, one often loses
 * both its answers, and would be told of as not invited though it was: each is sent once more.
 */
export async function inviteEach(
  ids: readonly string[],
  invite: (id: string) => Promise<unknown>,
): Promise<{ id: string; error: unknown }[]> {
  const failures: { id: string; error: unknown }[] = [];
  for (const id of ids) {
    try {
      await twice(() => invite(id));
    } catch (error) {
      failures.push({ id, error });
    }
  }
  return failures;
}

/** The user becomes a member of the invitation's group. */
export async function acceptHouseInvite(inviteId: string): Promise<void> {
  await twice(() => ask('accept_house_invite', { p_invite: inviteId }));
  dataChanged();
  // Tells the others who has come.
  void drainNotifications();
}

export async function declineHouseInvite(inviteId: string): Promise<void> {
  await doneOnce(`decline_house_invite ${inviteId}`, [ANSWERED], () =>
    ask('decline_house_invite', { p_invite: inviteId }),
  );
  dataChanged();
}

export const revokeHouseInvite = (inviteId: string) =>
  twice(() => ask('revoke_house_invite', { p_invite: inviteId }));

/** Takes a cancelled invitation up again. */
export const restoreHouseInvite = (inviteId: string) =>
  twice(() => ask('restore_house_invite', { p_invite: inviteId }));

/** What is known of an address before it is invited. Fails with a sentence for the user. */
export const checkInvitee = (houseId: string, email: string) =>
  callInviter<InviteeCheck>(
    { houseId, check: email },
    {
      tooMany: 'That is a lot of addresses to look up — try again in a little while.',
      failed: "Couldn't check that address. Check your connection and try again.",
    },
  );

/** Invites people by e-mail, each with a result of their own. Fails with a sentence for the user. */
export async function sendHouseInvites(houseId: string, invitees: Invitee[]): Promise<InviteResult[]> {
  const { results = [] } = await callInviter<{ results?: InviteResult[] }>(
    { houseId, invitees },
    {
      tooMany: 'That is a lot of invites at once — try the rest in a little while.',
      failed: "Couldn't send those invites. Check your connection and try again.",
    },
  );
  const count = results.filter(({ sent }) => sent).length;
  if (count) track('invite_sent', { channel: 'email', target: 'house', count });
  return results;
}

async function callInviter<Answer>(
  body: Record<string, unknown>,
  sentences: { tooMany: string; failed: string },
): Promise<Answer> {
  const answer = await callFunction<Answer & { error?: string }>('invite-housemates', body).catch((error) => {
    throw new WordedError(isTooManyRequests(error) ? sentences.tooMany : sentences.failed, error);
  });
  if (answer?.error) throw new WordedError(answer.error);
  return answer;
}

/** For the answers to an invitation, and for cancelling one. */
export const houseInviteErrorMessage = (error: unknown) =>
  failureWords(error, 'Something went wrong with that invite.');

/** For `inviteUserToGroup`. */
export const userInviteErrorMessage = (error: unknown) => failureWords(error, 'Could not send that invite.');
