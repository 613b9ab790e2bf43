import type { RefObject } from 'react';
import type { View } from 'react-native';
import { track } from '@/core/statistics/usage-statistics';
import { captureCard } from '@/platform/capture-card';
import { shareImage, sharesImages, shareText } from '@/platform/share';
import { showToast } from '@/ui/toasts';
import { inviteMessage, type ShareableInvite, usageTarget } from './invite';

/** Hands an invitation to another app: its card (an `InviteCardHost` on the screen) and message, else the message. */
export async function shareInvite(card: RefObject<View | null>, invite: ShareableInvite): Promise<void> {
  const message = inviteMessage(invite);
  const picture = sharesImages() ? await captureCard(card) : null;
  if (!picture || !(await shareImage(picture, message))) {
    if ((await shareText(message)) === 'copied') showToast('Invite copied. Paste it into a message.');
  }
  track('invite_sent', { channel: 'share', target: usageTarget(invite), count: 1 });
}
