/*
 * Lists the active people of a trip, then the invitations still open, then a button to invite for
 * those who may. Rows come from the active members, while the names of inviters are looked up
 * among all the members handed in, so an inviter need not have a row. A press on a guest leads to
 * that guest's page; other rows do nothing.
 */
import { router } from 'expo-router';
import { isPlaceholder } from '@/core/groups/members';
import { peopleOf } from '@/core/groups/people';
import type { HouseInviteRecord } from '@/core/invitations/group-invitations';
import type { GroupMemberRecord, GroupRecord } from '@/core/records';
import { personLabel } from '@/money/person-labels';
import { Button, colors, Group, iconSize, ListRow, Row, SectionTitle, space, Text } from '@/ui';
import { useIncrementalCount } from '@/ui/base/use-incremental-count';
import { Icon } from '@/ui/icons/icon';
import { SkeletonGroup } from '@/ui/skeletons';
import { mayInvite } from '../model/trip-rules';
import { avatarOf, memberName } from '../people';

const ROWS_AT_ONCE = 12;

type PeopleTabProps = {
  trip: GroupRecord;
  me: string;
  members: readonly GroupMemberRecord[];
  active: readonly GroupMemberRecord[];
  invites: readonly HouseInviteRecord[];
  /**
   * Puts a skeleton in place of the people only; invitations and the button show regardless.
   */
  loading: boolean;
};

/** Who is on the trip, and who is still asked. */
export function PeopleTab({ trip, me, members, active, invites, loading }: PeopleTabProps) {
  // Only this many rows are drawn for now; the hook gets the full length as its goal.
  const shown = useIncrementalCount(active.length, ROWS_AT_ONCE);
  const { nameOf } = peopleOf(members);
  return (
    <>
      {loading ? (
        <SkeletonGroup count={3} />
      ) : (
        <Group>{active.slice(0, shown).map((member) => personRow(member, trip, me))}</Group>
      )}
      {invites.length > 0 && (
        <>
          <SectionTitle>Waiting</SectionTitle>
          {invites.map(({ id, name, email, invited_by }) => (
            <Row key={id} style={{ gap: space[2], paddingVertical: space[2] }}>
              <Icon name="hourglass-outline" size={iconSize.sm} color={colors.textMuted} />
              <Text variant="caption" color={colors.textMuted} style={{ flex: 1 }}>
                {`${name || email || 'Someone'} — invited by ${personLabel(invited_by, me, nameOf)}`}
              </Text>
            </Row>
          ))}
        </>
      )}
      {mayInvite(trip, me) && (
        <Button
          title="Invite"
          icon="person-add-outline"
          variant="secondary"
          onPress={() => router.push({ pathname: '/trip-invite', params: { group: trip.id } })}
          style={{ marginTop: invites.length ? space[4] : 0 }}
        />
      )}
    </>
  );
}

/** A plain row, so that its group can give it its place. */
function personRow(member: GroupMemberRecord, trip: GroupRecord, me: string) {
  const { user_id: userId, profile } = member;
  const guest = isPlaceholder(profile);
  // The first match wins: an organiser with a username reads 'Organiser', not the handle. A member
  // whose profile or username is missing ends up as 'Member'.
  const caption = guest
    ? 'Not on Hovi'
    : userId === trip.created_by
      ? 'Organiser'
      : profile?.username
        ? `@${profile.username}`
        : 'Member';
  // The key is set here because the map in PeopleTab calls this as a function and puts the row
  // itself into the list. It is the user's id, so a row keeps its identity when the order changes.
  return (
    <ListRow
      key={userId}
      avatar={avatarOf(member)}
      title={userId === me ? `${memberName(member)} · you` : memberName(member)}
      caption={caption}
      onPress={
        guest ? () => router.push({ pathname: '/trip-guest', params: { group: trip.id, userId } }) : undefined
      }
    />
  );
}
