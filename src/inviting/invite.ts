import type { UsageProps } from '@/core/statistics/usage-events';

/** An invitation to hand to other apps, as a card and a message. */
export type ShareableInvite = {
  kind: 'house' | 'trip' | 'house-spot' | 'trip-spot' | 'friend' | 'app';
  /** Of the house or trip. */
  name?: string;
  /** Where the receiver goes. */
  link: string;
  /** Stands on the card and in the message. */
  code?: string;
  /** The inviter's first name. */
  from?: string;
  /** Whose spot it is. */
  forName?: string;
  /** The inviter's username. */
  handle?: string;
  /** A trip's cover; for the others an emoji in place of the usual one. */
  cover?: string;
  /** A trip's days. */
  dates?: string;
};

export const isForTrip = ({ kind }: Pick<ShareableInvite, 'kind'>) => kind === 'trip' || kind === 'trip-spot';

function firstLine({ kind, name, from, handle }: ShareableInvite): string {
  switch (kind) {
    case 'house':
      return `Join ${name} on Hovi 🏠`;
    case 'trip':
      return `Join ${name} on Hovi ✈️`;
    case 'house-spot':
    case 'trip-spot':
      return `Your spot in ${name} on Hovi`;
    case 'friend':
      return `Split with ${from || 'me'} on Hovi`;
    case 'app':
      return handle ? `I'm on Hovi as @${handle}` : 'Hovi';
  }
}

export function inviteMessage(invite: ShareableInvite): string {
  const joinsGroup = invite.kind !== 'friend' && invite.kind !== 'app';
  const lines = [firstLine(invite), invite.link];
  if (joinsGroup && invite.code) lines.push(`Code ${invite.code}`);
  return lines.join('\n');
}

export const usageTarget = ({ kind }: ShareableInvite) =>
  kind.replace('-', '_') as NonNullable<UsageProps<'invite_sent'>['target']>;

/** The emoji on the card of an invitation that is for no trip. */
export function inviteEmoji({ kind, cover }: Pick<ShareableInvite, 'kind' | 'cover'>): string {
  const own = cover?.trim() ?? '';
  if (own && own.length <= 8 && !own.includes('/')) return own;
  return kind === 'friend' ? '🤝' : '🏠';
}
