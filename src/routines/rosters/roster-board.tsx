/*
 * Shows the house's rosters for today, split into those the viewer is on duty for and the rest.
 * `useRosterBoard` supplies the rosters, their completions and the actions, while `onDuty` works
 * out from the date and the present members whose turn each one is. Both sections draw their rows
 * with the same function, so ticking and opening work alike in them. Below them comes what suits
 * the state of loading.
 */
import { router } from 'expo-router';
import { ScrollView, View } from 'react-native';
import { isFeatureOn } from '@/core/flags/house-features';
import { peopleOf } from '@/core/groups/people';
import { useActiveMembers, useSession } from '@/core/session/session-provider';
import { todayStr } from '@/money/dates';
import { HousePage } from '@/shell/fallback/house-page';
import { SentBack } from '@/shell/fallback/parked';
import {
  BOTTOM_INSET,
  Button,
  colors,
  EmptyState,
  Group,
  PAGE_PAD,
  PageHead,
  Row,
  radius,
  SectionTitle,
  space,
  Text,
} from '@/ui';
import { SkeletonGroup } from '@/ui/skeletons';
import { AppRefreshControl, RetryBanner } from '@/ui/states';
import { boardSummary, rosterCaption } from './board-words';
import type { RosterRecord } from './roster-data';
import { onDuty } from './roster-dates';
import { RosterRow } from './roster-row';
import { useRosterBoard } from './use-roster-board';

/** The house's chores today: whose they are, and what is done. */
export function RosterBoard() {
  const { house } = useSession();
  // Turns away only a house that is known and lacks the feature. Without a house the page goes on
  // to `HousePage`.
  if (house && !isFeatureOn(house, 'rosters')) return <SentBack />;
  return <HousePage title="Roster">{({ id }, userId) => <Board houseId={id} viewerId={userId} />}</HousePage>;
}

const newRoster = () => router.push('/new-roster');

function Board({ houseId, viewerId }: { houseId: string; viewerId: string }) {
  const members = useActiveMembers();
  const today = todayStr();
  const board = useRosterBoard(houseId, viewerId, today);
  // Null means not loaded, which is not the same as a house without rosters. The fallback lets the
  // sections below simply come out empty; the choice at the bottom of the page asks for null
  // itself.
  const rosters = board.rosters ?? [];
  const memberIds = members.map(({ user_id }) => user_id);
  // Somebody who has left is skipped, so a turn passes on to those still here.
  const dutyOf = (roster: RosterRecord) => onDuty(roster, today, memberIds);
  // A roster with fixed days can have several people on duty, so it is the viewer's as soon as
  // they are among them. The others are found by exclusion, which puts each roster in exactly one
  // section.
  const mine = rosters.filter((roster) => dutyOf(roster).includes(viewerId));
  const others = rosters.filter((roster) => !mine.includes(roster));
  const people = { today, memberIds, viewerId, firstNameOf: peopleOf(members, 'Housemate').nameOf };

  // `place` counts within its own section, so each group has its own first row.
  const row = (roster: RosterRecord, place: number) => {
    // A completion outweighs duty: a finished roster is 'done' whoever had it. Without one it is
    // 'due' if somebody is on duty and 'idle' if nobody is, as on a Wednesday that no one has in a
    // roster with fixed days.
    const done = board.completionOf(roster);
    return (
      <RosterRow
        key={roster.id}
        roster={roster}
        caption={rosterCaption(roster, done, people)}
        state={done ? 'done' : dutyOf(roster).length ? 'due' : 'idle'}
        isMine={mine.includes(roster)}
        first={place === 0}
        onToggle={() => void board.toggleDone(roster)}
        onOpen={() => router.push({ pathname: '/roster-detail', params: { id: roster.id } })}
      />
    );
  };

  // The end of the page has four cases. Rosters still null give the retry banner after a failure
  // and the skeleton otherwise; a loaded list gives the button for another roster, or the
  // invitation to make the first one when it is empty.
  return (
    <ScrollView
      refreshControl={<AppRefreshControl refreshing={board.refreshing} onRefresh={board.reload} />}
      contentContainerStyle={{ padding: PAGE_PAD, paddingBottom: BOTTOM_INSET }}
    >
      <PageHead band={false}>
        {rosters.length > 0 && (
          <Summary done={rosters.map((roster) => board.completionOf(roster) !== undefined)} today={today} />
        )}
      </PageHead>
      {mine.length > 0 && (
        <>
          <SectionTitle>Your turn</SectionTitle>
          <Group>{mine.map(row)}</Group>
        </>
      )}
      {others.length > 0 && (
        <>
          <SectionTitle>{mine.length ? 'The rest of the house' : 'Around the house'}</SectionTitle>
          <Group>{others.map(row)}</Group>
        </>
      )}
      {board.rosters === null ? (
        board.failed ? (
          <RetryBanner message="Couldn't load the rosters." onRetry={board.reload} />
        ) : (
          <SkeletonGroup count={3} />
        )
      ) : rosters.length ? (
        <Button title="New roster" variant="ghost" onPress={newRoster} />
      ) : (
        <EmptyState
          ghost="calendar"
          badge="+"
          title="A calmer way to take turns"
          action={{ title: 'Create your first roster', onPress: newRoster }}
        />
      )}
    </ScrollView>
  );
}

/**
 * One dot for each roster, in board order, and the count in words: [true, false, true] is two done
 * of three. The dots are hidden from screen readers, as the sentence below tells the same.
 */
function Summary({ done, today }: { done: readonly boolean[]; today: string }) {
  return (
    <View style={{ alignItems: 'center', gap: space[3] }}>
      <Row aria-hidden style={{ gap: space[2], flexWrap: 'wrap', justifyContent: 'center' }}>
        {done.map((isDone, place) => (
          <View
            // biome-ignore lint/suspicious/noArrayIndexKey: dots have nothing but their place
            key={place}
            style={{
              width: 8,
              height: 8,
              borderRadius: radius.full,
              backgroundColor: isDone ? colors.positive : colors.hairline,
            }}
          />
        ))}
      </Row>
      <Text variant="caption" color={colors.textMuted} style={{ textAlign: 'center' }}>
        {boardSummary(done.filter(Boolean).length, done.length, today)}
      </Text>
    </View>
  );
}
