/*
 * Builds the list row for one member of a trip, with a face, a name, a caption and at most one
 * button. Whether the member is a placeholder decides which button that is: one that opens the
 * guest screen, or one that calls the caller's onRemove.
 */
import { router } from 'expo-router';
import { isPlaceholder } from '@/core/groups/members';
import type { GroupMemberRecord, GroupRecord } from '@/core/records';
import { colors, iconSize, ListRow } from '@/ui';
import { Press } from '@/ui/controls/press';
import { Icon, type IconName } from '@/ui/icons/icon';
import { avatarOf, memberName } from '../people';

type RowContext = { trip: GroupRecord; me: string | undefined; onRemove?: () => void };

/** A plain row, so that its group can give it its place. */
export function memberRow(member: GroupMemberRecord, { trip, me, onRemove }: RowContext) {
  const { user_id: userId, profile } = member;
  const title = userId === me ? 'You' : memberName(member);
  const guest = isPlaceholder(profile);
  // The first match wins, so an organiser reads as Organiser even with a username, and a member
  // without one falls through to Member.
  const caption =
    userId === trip.created_by
      ? 'Organiser'
      : guest
        ? 'Not on Hovi yet'
        : profile?.username
          ? `@${profile.username}`
          : 'Member';
  // Guests are tested first, so their row offers the guest screen and not removal, with or without
  // onRemove. Nobody gets a remove button on their own row.
  const action = guest ? (
    <RowButton
      icon="ellipsis-horizontal-circle-outline"
      label={`Sort out ${title}’s spot`}
      onPress={() => router.push({ pathname: '/trip-guest', params: { group: trip.id, userId } })}
    />
  ) : (
    onRemove &&
    userId !== me && <RowButton icon="close-circle-outline" label={`Remove ${title}`} onPress={onRemove} />
  );
  // The action is false on one's own row when onRemove is given, so the fallback turns it into
  // undefined for the right slot.
  return (
    <ListRow
      key={userId}
      avatar={{ ...avatarOf(member), size: 'sm' }}
      title={title}
      caption={caption}
      right={action || undefined}
    />
  );
}

const RowButton = ({ icon, label, onPress }: { icon: IconName; label: string; onPress: () => void }) => (
  <Press label={label} onPress={onPress} reach={12} pressedStyle={{ opacity: 0.5 }}>
    <Icon name={icon} size={iconSize.md} color={colors.textMuted} />
  </Press>
);
