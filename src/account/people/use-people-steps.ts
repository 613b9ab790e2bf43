import { router } from 'expo-router';
import { useState } from 'react';
import { ledgerInviteErrorMessage } from '@/core/invitations/friend-codes';
import {
  type FriendshipRecord,
  friendErrorMessage,
  respondFriendRequest,
  sendFriendRequest,
  unblockUser,
  withdrawFriendRequest,
} from '@/core/people/friendships';
import type { ProfileCard } from '@/core/people/profiles';
import { type BannerProblem, bannerProblem } from '@/core/problems';
import { type IncomingLedgerInvite, respondLedgerInvite } from '@/friends';
import { firstNameOr } from '@/money/person-labels';
import { useConfirm } from '@/shell/confirm';
import { useInFront } from '@/shell/navigation/leave';
import { useOneAtATime } from '@/ui/base/use-one-at-a-time';
import { personWords } from './person-words';

type Person = Pick<ProfileCard, 'id' | 'name' | 'username'>;

/** What can be done with people, one step at a time. */
export function usePeopleSteps(reload: () => Promise<void>) {
  const confirm = useConfirm();
  const [busyId, setBusyId] = useState<string | null>(null);
  const [problem, setProblem] = useState<BannerProblem | null>(null);
  const { oneAtATime } = useOneAtATime();
  const inFront = useInFront();

  const act = (
    userId: string,
    step: () => Promise<unknown>,
    wordsOf: (error: unknown) => string = friendErrorMessage,
  ): Promise<void> =>
    oneAtATime(async () => {
      setBusyId(userId);
      setProblem(null);
      try {
        await step();
      } catch (error) {
        setProblem(bannerProblem(error, wordsOf, () => void act(userId, step, wordsOf)));
        // A step that succeeds tells the lists itself.
        void reload();
      }
      setBusyId(null);
    });

  async function acceptInvite(invite: IncomingLedgerInvite): Promise<void> {
    const friendId = await respondLedgerInvite(invite, true);
    if (friendId && inFront()) router.push({ pathname: '/friend/[id]', params: { id: friendId } });
  }

  return {
    busyId,
    problem,
    setProblem,
    add: (userId: string) => void act(userId, () => sendFriendRequest(userId)),
    accept: (person: Person, { id }: FriendshipRecord) =>
      void act(person.id, () => respondFriendRequest(id, true)),
    async decline(person: Person, { id }: FriendshipRecord): Promise<void> {
      if (await confirm('friendRequest.decline', { name: personWords(person, []).title })) {
        await act(person.id, () => respondFriendRequest(id, false));
      }
    },
    async withdraw(person: Person): Promise<void> {
      if (await confirm('friendRequest.cancel', { name: personWords(person, []).title })) {
        await act(person.id, () => withdrawFriendRequest(person.id));
      }
    },
    async unblock(person: Person): Promise<void> {
      const name = firstNameOr(person.name, null) ?? (person.username ? `@${person.username}` : 'them');
      if (await confirm('user.unblock', { name })) await act(person.id, () => unblockUser(person.id));
    },
    acceptLedger: (invite: IncomingLedgerInvite) =>
      void act(invite.from_user, () => acceptInvite(invite), ledgerInviteErrorMessage),
    async declineLedger(invite: IncomingLedgerInvite): Promise<void> {
      if (await confirm('invite.decline')) {
        await act(invite.from_user, () => respondLedgerInvite(invite, false), ledgerInviteErrorMessage);
      }
    },
  };
}

export type PeopleSteps = ReturnType<typeof usePeopleSteps>;
