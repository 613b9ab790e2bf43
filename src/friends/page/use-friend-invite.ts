import { useRef, useState } from 'react';
import type { View } from 'react-native';
import { friendInviteUrl } from '@/core/invitations/friend-codes';
import { type ShareableInvite, shareInvite } from '@/inviting';
import { firstNameOr } from '@/money/person-labels';
import { showProblem } from '@/shell/alerts';
import { createFriendInvite } from '../ledger/ledger-friends';

/** Invites a friend to share their ledger, by a link that goes out with a card. */
export function useFriendInvite(viewerName: string | null | undefined) {
  const cardRef = useRef<View>(null);
  const [friendInvite, setFriendInvite] = useState<ShareableInvite | null>(null);

  async function share(invite: ShareableInvite): Promise<void> {
    try {
      await shareInvite(cardRef, invite);
    } catch (error) {
      showProblem({
        title: 'Couldn’t share the invite',
        message: 'The invite is made. Only sharing it didn’t work.',
        ghost: 'person',
        error,
        retry: () => void share(invite),
      });
    }
  }

  async function invite(friendId: string): Promise<void> {
    const link = friendInviteUrl(await createFriendInvite(friendId));
    const made: ShareableInvite = { kind: 'friend', from: firstNameOr(viewerName, undefined), link };
    setFriendInvite(made);
    // The card that goes out with the link must have been drawn.
    await new Promise(requestAnimationFrame);
    await share(made);
  }

  return { cardRef, friendInvite, invite };
}
