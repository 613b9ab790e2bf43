/*
 * Shows a single roster with the members who share it, and lets the user remove it. The id comes
 * from the route and the house from the session; the roster is then fetched by both, with
 * skeletons in its place until it is there. The loaded roster and the active members are joined
 * into the list of rows, so people who have left do not appear. A confirmed removal closes the
 * sheet.
 */
import { useLocalSearchParams } from 'expo-router';
import { View } from 'react-native';
import { recordId } from '@/core/backend/record-id';
import { useFocusData } from '@/core/data/use-focus-data';
import { isFeatureOn } from '@/core/flags/house-features';
import { memberOf } from '@/core/groups/find-member';
import { memberPhoto } from '@/core/groups/member-faces';
import { housemateName } from '@/core/groups/people';
import type { GroupMemberRecord } from '@/core/records';
import { useActiveMembers, useSession } from '@/core/session/session-provider';
import { WEEKDAY_SHORT } from '@/money/dates';
import { useConfirm } from '@/shell/confirm';
import { NotFoundSheet } from '@/shell/fallback/not-found';
import { SentBack } from '@/shell/fallback/parked';
import { useLeave } from '@/shell/navigation/leave';
import {
  BOTTOM_INSET,
  Button,
  colors,
  Group,
  IconTile,
  ListRow,
  PAGE_PAD,
  SectionTitle,
  SheetScroll,
  SheetTop,
  space,
  Text,
} from '@/ui';
import { rosterIcon } from '@/ui/icons/roster-icons';
import { SkeletonGroup, SkeletonText } from '@/ui/skeletons';
import { modeLabel } from './board-words';
import { deactivateRoster, fetchRoster, type RosterRecord } from './roster-data';

/** One roster: whose turns or days it has, and the way to remove it. */
export function RosterDetail() {
  const { house } = useSession();
  const id = recordId(useLocalSearchParams().id);
  // The flag is read from the house, so a missing house has to be dealt with first.
  if (!house) return <NotFoundSheet title="Roster" />;
  if (!isFeatureOn(house, 'rosters')) return <SentBack />;
  return <Detail houseId={house.id} id={id} />;
}

function Detail({ houseId, id }: { houseId: string; id: string | null }) {
  const close = useLeave('/roster');
  const members = useActiveMembers();
  // Without an id there is nothing to ask for, and the result is null. The house is part of the
  // query, so an id from another house gives null as well, and a change of either fetches again.
  const { data: roster } = useFocusData(async () => (id ? fetchRoster(houseId, id) : null), [houseId, id]);
  return (
    <SheetScroll
      style={{ flex: 1, backgroundColor: colors.bg }}
      contentContainerStyle={{ paddingHorizontal: PAGE_PAD, paddingBottom: BOTTOM_INSET }}
    >
      <SheetTop title="Roster" onClose={close} />
      {roster ? (
        <RosterBody roster={roster} members={members} />
      ) : (
        <>
          <SkeletonText title lines={1} style={{ marginBottom: space[6] }} />
          <SkeletonGroup count={3} />
        </>
      )}
    </SheetScroll>
  );
}

/**
 * Mounted only once there is a roster, so nothing in here has to deal with its absence.
 */
function RosterBody({ roster, members }: { roster: RosterRecord; members: readonly GroupMemberRecord[] }) {
  const close = useLeave('/roster');
  const confirm = useConfirm();
  const fixedDays = roster.mode === 'weekdays';
  const icon = rosterIcon(roster.icon);

  // The removal itself is handed to `confirm` as `run`, and the sheet closes only if the answer is
  // truthy. Removing marks the roster as inactive; its row and its completions remain.
  async function remove(): Promise<void> {
    const card = { kind: 'line', title: roster.name, caption: modeLabel(roster), icon } as const;
    if (await confirm('roster.remove', { card }, { run: () => deactivateRoster(roster.id) })) close();
  }

  return (
    <>
      <View style={{ alignItems: 'center', gap: space[2] }}>
        <IconTile icon={icon} size={52} tint={colors.accentInk} background={colors.accentWash} />
        <Text variant="title2" style={{ textAlign: 'center' }}>
          {roster.name}
        </Text>
        <Text color={colors.textMuted}>{modeLabel(roster)}</Text>
      </View>
      <SectionTitle>{fixedDays ? 'Weekly schedule' : 'Turn order'}</SectionTitle>
      <Group>
        {takingTurns(roster, members).map((member, place) => {
          const name = housemateName(member);
          // A roster saved as a rotation has no assignments, so the list falls back to empty
          // there. For fixed days the numbers become short names, joined by dots.
          const days = roster.weekday_assignments[member.user_id] ?? [];
          return (
            <ListRow
              key={member.user_id}
              avatar={{ id: member.user_id, name, imageUrl: memberPhoto(member) }}
              title={name}
              caption={fixedDays ? days.map((day) => WEEKDAY_SHORT[day]).join(' · ') : `Turn ${place + 1}`}
              right={
                !fixedDays && (
                  <Text variant="bodyStrong" color={colors.textFaint} tabular>
                    {place + 1}
                  </Text>
                )
              }
            />
          );
        })}
      </Group>
      <Button title="Remove roster" variant="secondary" onPress={() => void remove()} />
    </>
  );
}

/** Those of the roster who still live in the house: by turn, or everybody with a day. */
function takingTurns(roster: RosterRecord, members: readonly GroupMemberRecord[]): GroupMemberRecord[] {
  // An entry that is missing and one without days both have no truthy length, so neither gets a
  // row. The rows follow the order of the members, not that of the stored assignments.
  if (roster.mode === 'weekdays') {
    return members.filter(({ user_id }) => roster.weekday_assignments[user_id]?.length);
  }
  // Follows the stored order of turns, and an id without a present member becomes an empty array
  // that `flatMap` drops. With the second of three people gone, the third moves up and is shown as
  // "Turn 2", in line with `onDuty`, which also counts only present members.
  return roster.rotation.flatMap((id) => memberOf(members, id) ?? []);
}
