import { router } from 'expo-router';
import type { MyHouseInviteRow } from '@/core/invitations/group-invitations';
import { pressedOpacity } from '@/ui';
import { Press } from '@/ui/controls/press';
import { AttentionCard, AttentionLine } from './attention-card';

/** Houses and trips that the user is asked into. */
export function InvitationsCard({ invites }: { invites: readonly MyHouseInviteRow[] }) {
  const text = invitationText(invites);
  return (
    <Press
      label={`You’re invited. ${text}. View`}
      onPress={() => router.push('/house-invites')}
      pressedStyle={{ opacity: pressedOpacity }}
    >
      <AttentionCard icon="mail-open-outline" title="YOU’RE INVITED">
        <AttentionLine text={text} action="View" />
      </AttentionCard>
    </Press>
  );
}

function invitationText([invite, ...others]: readonly MyHouseInviteRow[]): string {
  if (!invite) return '';
  if (others.length) return `${others.length + 1} invites are waiting for you`;
  const inviter = invite.inviter_name || 'Someone';
  return invite.house_type === 'trip'
    ? `${inviter} invited you to the trip ${invite.house_name}`
    : `${inviter} invited you to join ${invite.house_name}`;
}
