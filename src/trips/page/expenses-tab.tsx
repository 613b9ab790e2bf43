import { router } from 'expo-router';
import { memo, useMemo, useState } from 'react';
import { useWindowDimensions } from 'react-native';
import Animated, {
  Easing,
  type SharedValue,
  SlideInRight,
  useAnimatedReaction,
} from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { FailedSaves } from '@/core/expenses/failed-saves';
import { UnsentRows } from '@/core/expenses/unsent-rows';
import type { useOfflineQueue } from '@/core/expenses/use-offline-queue';
import { peopleOf } from '@/core/groups/people';
import type { ExpenseRecord, GroupMemberRecord, GroupRecord } from '@/core/records';
import { type ExpenseItemContext, expenseItem } from '@/money/activity-item';
import { control, EmptyState, PAGE_PAD, space } from '@/ui';
import { reduceMotion } from '@/ui/base/motion';
import { useIncrementalCount } from '@/ui/base/use-incremental-count';
import { ActivityItemCell } from '@/ui/lists/feed';
import { SkeletonFeed } from '@/ui/skeletons';

const ROWS_AT_ONCE = 12;
/** So many screens below the one in sight are drawn ahead. */
const SCREENS_AHEAD = 2;

type ExpensesTabProps = {
  trip: GroupRecord;
  me: string;
  members: readonly GroupMemberRecord[];
  /** Null until they are known. */
  expenses: readonly ExpenseRecord[] | null;
  loading: boolean;
  /** Ids of those that have come since the page opened; they slide in. */
  fresh: ReadonlySet<string>;
  queue: ReturnType<typeof useOfflineQueue>;
  /** How far the page has scrolled. */
  offset: Readonly<SharedValue<number>>;
};

/** What was spent on the trip, newest first. */
export function ExpensesTab({
  trip,
  me,
  members,
  expenses,
  loading,
  fresh,
  queue,
  offset,
}: ExpensesTabProps) {
  const context = useMemo(
    () => ({ ...peopleOf(members), me, currency: trip.currency || 'AUD', groupType: 'trip' as const }),
    [members, me, trip.currency],
  );
  const failed = queue.failed.filter(({ groupId }) => groupId === trip.id);
  const shown = useIncrementalCount(Math.min(expenses?.length ?? 0, useRowsInReach(offset)), ROWS_AT_ONCE);
  const rows = (expenses ?? []).slice(0, shown);

  return (
    <>
      <FailedSaves
        failed={failed}
        onRetry={queue.retry}
        onDiscard={queue.discard}
        style={{ marginBottom: space[3] }}
      />
      {loading && <SkeletonFeed count={3} style={{ marginHorizontal: -PAGE_PAD }} />}
      <UnsentRows pending={queue.pending} context={context} followed={rows.length > 0} />
      {rows.map((expense, index) => (
        <TripExpense
          key={expense.id}
          expense={expense}
          context={context}
          separator={index > 0 ? 'hairline' : null}
          fresh={fresh.has(expense.id)}
        />
      ))}
      {expenses && !rows.length && !queue.pending.length && (
        <EmptyState ghost="rows" badge="0" title="Nothing spent yet" />
      )}
    </>
  );
}

/** How many rows there may be down to a little below what has been scrolled to; a long trip has too many for a phone. */
function useRowsInReach(offset: ExpensesTabProps['offset']): number {
  const { height } = useWindowDimensions();
  const [screen, setScreen] = useState(0);
  useAnimatedReaction(
    () => Math.floor(offset.value / height),
    (now) => {
      if (now > screen) scheduleOnRN(setScreen, now);
    },
  );
  // None is lower than other rows that can be pressed.
  return Math.ceil(((screen + 1 + SCREENS_AHEAD) * height) / control.row);
}

// Slows down as a cube does, in the form that browsers know too.
const arrival = SlideInRight.duration(320).easing(Easing.bezier(0.215, 0.61, 0.355, 1));

type TripExpenseProps = {
  expense: ExpenseRecord;
  context: ExpenseItemContext;
  separator: 'hairline' | null;
  fresh: boolean;
};

/** One that has come while somebody looks slides in; it is decided when it first shows. */
const TripExpense = memo(function TripExpense({ expense, context, separator, fresh }: TripExpenseProps) {
  const [slides] = useState(() => fresh && !reduceMotion());
  const { id, house_id: group } = expense;
  return (
    <Animated.View entering={slides ? arrival : undefined}>
      <ActivityItemCell
        item={{ ...expenseItem(expense, context), separator }}
        onPress={() => router.push({ pathname: '/expense-view/[id]', params: { id, group } })}
      />
    </Animated.View>
  );
});
