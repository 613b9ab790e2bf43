/*
 * Lists the active members of the house and, below them, the invites still open. HousePage
 * supplies the house and the viewer's id, from which the lists work out what the viewer may do. A
 * tap on a member leads to their menu, or to the profile page when it is the viewer's own row.
 * Pulling down reloads the invites.
 */
import { router } from 'expo-router';
import { View } from 'react-native';
import { isAdminOf } from '@/core/groups/find-member';
import { housemateName } from '@/core/groups/people';
import { useWhoIsHereNow } from '@/core/groups/use-group';
import type { GroupMemberRecord, GroupRecord } from '@/core/records';
import { useActiveMembers } from '@/core/session/session-provider';
import { HousePage } from '@/shell/fallback/house-page';
import { BOTTOM_INSET, colors, Group, ListRow, PAGE_PAD, radius, SheetScroll, space, Text } from '@/ui';
import { AppRefreshControl, PageProblem } from '@/ui/states';
import { housemateAvatar, housemateCaption, sortHousemates } from './member-words';
import { OpenInviteRow } from './open-invite-row';
import { useOpenInvites } from './use-open-invites';

/** Everybody in the house, and who is still invited. */
export function Housemates() {
  useWhoIsHereNow();
  return (
    <HousePage title="Members">
      {(house, userId) => <HousemateLists house={house} userId={userId} />}
    </HousePage>
  );
}

/**
 * A component of its own because its hooks need house.id, which is known only inside the function
 * given to HousePage.
 */
function HousemateLists({ house, userId }: { house: GroupRecord; userId: string }) {
  const active = useActiveMembers();
  // Concerns the viewer, not the members listed. Without it the invite rows get no handlers; an
  // admin may cancel each invite but can resend only one with an email address.
  const isAdmin = isAdminOf(active, userId);
  // Holds one id, so a single invite at a time is shown as being resent.
  const { invites, refreshing, reload, problem, resendingId, resend, cancel } = useOpenInvites(house.id);

  return (
    <SheetScroll
      refreshControl={<AppRefreshControl refreshing={refreshing} onRefresh={reload} />}
      contentContainerStyle={{ padding: PAGE_PAD, paddingBottom: BOTTOM_INSET }}
    >
      <PageProblem problem={problem} />
      <Group title={`In the house · ${active.length}`}>
        {sortHousemates(active, userId).map((member) => housemateRow(member, member.user_id === userId))}
      </Group>
      {invites.length > 0 && (
        <Group title="Waiting to accept">
          {invites.map((invite, index) => (
            <OpenInviteRow
              key={invite.id}
              invite={invite}
              first={index === 0}
              resending={invite.id === resendingId}
              onResend={isAdmin && invite.email ? () => void resend(invite) : undefined}
              onCancel={isAdmin ? () => void cancel(invite) : undefined}
            />
          ))}
        </Group>
      )}
    </SheetScroll>
  );
}

/** A plain row, so that its group can give it its place. */
function housemateRow(member: GroupMemberRecord, isViewer: boolean) {
  // The spoken label is put together apart from the visible title: an admin named Sam who looks at
  // their own row sees “Sam (you)” with a tag beside it and hears “Sam, admin, you”. Parts that
  // don't apply are false and are filtered out.
  const name = housemateName(member);
  // The role of the member in this row, unlike the isAdmin of the lists above.
  const isAdmin = member.role === 'admin';
  return (
    <ListRow
      key={member.user_id}
      avatar={housemateAvatar(member)}
      title={isViewer ? `${name} (you)` : name}
      titleAccessory={isAdmin && <AdminTag />}
      caption={housemateCaption(member)}
      accessibilityLabel={[name, isAdmin && 'admin', isViewer && 'you'].filter(Boolean).join(', ')}
      onPress={() =>
        isViewer
          ? router.push('/profile')
          : router.push({ pathname: '/housemate-menu', params: { userId: member.user_id } })
      }
    />
  );
}

function AdminTag() {
  return (
    <View
      style={{
        paddingHorizontal: space[2],
        paddingVertical: 2,
        borderRadius: radius.full,
        backgroundColor: colors.sunk,
      }}
    >
      <Text variant="micro" color={colors.textMuted}>
        Admin
      </Text>
    </View>
  );
}
