import { router } from 'expo-router';
import { useMemo, useState } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { FailedSaves } from '@/core/expenses/failed-saves';
import { UnsentRows } from '@/core/expenses/unsent-rows';
import { useOfflineQueue } from '@/core/expenses/use-offline-queue';
import { peopleOf } from '@/core/groups/people';
import { useStrangers } from '@/core/groups/use-group';
import type { GroupRecord } from '@/core/records';
import { useSession } from '@/core/session/session-provider';
import type { ExpenseItemContext } from '@/money/activity-item';
import type { FeedEmptyState } from '@/money/expense-filter';
import { hapticSelect } from '@/platform/haptics';
import { onBandOf } from '@/shell/tabs/section-band';
import { RAIL_BOTTOM_INSET, SectionPage, SHEET_BLEED, SheetGround, TopZone } from '@/shell/tabs/section-page';
import { colors, EmptyState, OfflineNotice, PAGE_PAD, radius, SkeletonHeroBlock, space } from '@/ui';
import { useSteady } from '@/ui/base/use-steady';
import { useDriftingHero } from '@/ui/headers';
import { SkeletonFeed } from '@/ui/skeletons';
import { AppRefreshControl } from '@/ui/states';
import type { FeedItem } from './feed-items';
import { FeedLine } from './feed-line';
import { FeedTools } from './feed-tools';
import { SelectionBar } from './selection-bar';
import { SpentHero } from './spent-hero';
import { useFeed, useOwnFilter } from './use-feed';
import { useOpenPeriod } from './use-open-period';
import { useSelection } from './use-selection';
import { useSettledPeriod } from './use-settled-period';

const BAND = onBandOf('activity');

/** The expenses of the house since it last settled up, and those of that settle-up. */
export function Activity() {
  const { house, session } = useSession();
  return house && session && <HouseFeed key={house.id} house={house} userId={session.user.id} />;
}

function HouseFeed({ house, userId }: { house: GroupRecord; userId: string }) {
  const period = useOpenPeriod(house.id, userId);
  const payerIds = period.expenses.map(({ paid_by }) => paid_by);
  const context = useRowContext(house, userId, payerIds);
  const { members } = useSession();
  const latest = useSettledPeriod(house.id, userId, members);
  useOwnFilter(userId, house.id);
  const feed = useFeed(period, latest.data, context);
  const { first, expenses: open } = period;
  const queue = useOfflineQueue(house.id, first.data?.expenses ?? (first.error && []));
  // What is searched or filtered for is looked for among what has been sent.
  const unsent = feed.isNarrowed ? [] : queue.pending;
  const selection = useSelection({
    house,
    userId,
    members,
    open,
    shownOpen: feed.shownOpen,
    context,
    reload: async () => void (await Promise.all([first.refresh(), latest.refresh()])),
  });
  const select = useSteady(selection.toggleSelected);
  const startSelecting = useSteady(selection.startSelecting);
  const [barHeight, setBarHeight] = useState(0);

  const loading = !first.data && !first.error;
  // Without the settle-up nobody can tell a settled house from one where nothing was ever logged.
  const isLatestKnown = latest.data !== null || (!latest.loading && !latest.error);
  const restFailed = period.moreFailed && feed.isWhole;
  const reload = () => {
    void latest.refresh();
    return first.pullToRefresh();
  };
  const retry = () =>
    Promise.all([restFailed && period.loadMoreOpen(true), (first.error || latest.error) && reload()]);
  const openFilter = () => {
    hapticSelect();
    void period.loadMoreOpen(true);
    router.push('/filter-expenses');
  };
  const toggleSelecting = () => (selection.ids ? selection.stop() : selection.startSelecting());

  const { onScroll, heroStyle, scrollY } = useDriftingHero();
  const head = (
    <>
      <TopZone style={[{ paddingHorizontal: PAGE_PAD }, heroStyle]}>
        {loading && <SkeletonHeroBlock onColor={BAND.text} />}
        {first.data && <SpentHero period={first.data} currency={context.currency} />}
      </TopZone>
      <View style={styles.sheetTop}>
        {(first.error || latest.error || restFailed) && (
          <OfflineNotice error={first.error ?? latest.error} onRetry={retry} />
        )}
        {(first.data || loading) && (
          <FeedTools
            search={feed.search}
            onSearch={feed.setSearch}
            filter={feed.canFilter ? { on: feed.isAltered, onPress: openFilter } : undefined}
            select={open.length ? { on: selection.ids !== null, onPress: toggleSelecting } : undefined}
          />
        )}
        <FailedSaves failed={queue.failed} onRetry={queue.retry} onDiscard={queue.discard} />
        {loading && <SkeletonFeed count={5} style={{ paddingHorizontal: 0 }} />}
        {first.data && feed.empty && isLatestKnown && !unsent.length && <EmptyFeed why={feed.empty} />}
      </View>
      <View style={styles.unsent}>
        <UnsentRows
          pending={unsent}
          context={context}
          followed={feed.items[0]?.kind === 'row'}
          ground={colors.sunk}
        />
      </View>
    </>
  );

  return (
    <SectionPage routeName="activity">
      <SheetGround scrollY={scrollY} />
      <Animated.FlatList<FeedItem>
        data={first.data ? feed.items : []}
        keyExtractor={({ key }) => key}
        renderItem={({ item }) => (
          <FeedLine
            item={item}
            context={context}
            selectedIds={selection.ids}
            barredIds={selection.barred}
            onSelect={select}
            onStartSelecting={startSelecting}
            onToggleSettled={feed.foldSettled}
          />
        )}
        ListHeaderComponent={head}
        ListFooterComponent={
          <View style={[styles.sheetEnd, selection.ids && { paddingBottom: SHEET_END + barHeight }]}>
            {period.loadingMore && <ActivityIndicator color={colors.textMuted} />}
          </View>
        }
        ListFooterComponentStyle={{ flexGrow: 1 }}
        contentContainerStyle={{ flexGrow: 1 }}
        refreshControl={
          <AppRefreshControl refreshing={first.refreshing} onRefresh={reload} tintColor={BAND.muted} />
        }
        onScroll={onScroll}
        scrollEventThrottle={16}
        onEndReached={() => {
          if (!feed.isWhole) void period.loadMoreOpen();
        }}
        onEndReachedThreshold={0.5}
        initialNumToRender={8}
        windowSize={7}
        keyboardShouldPersistTaps="handled"
      />
      {selection.ids && (
        <SelectionBar
          selection={selection}
          currency={context.currency}
          narrowed={feed.isNarrowed}
          onHeight={setBarHeight}
        />
      )}
    </SectionPage>
  );
}

/** How the house's expenses read; those who left keep their names. */
function useRowContext(
  { currency }: GroupRecord,
  userId: string,
  payerIds: readonly string[],
): ExpenseItemContext {
  const { members, refreshHouse } = useSession();
  useStrangers(payerIds, { members, refresh: refreshHouse });
  return useMemo(
    () => ({ ...peopleOf(members), currency: currency || 'AUD', me: userId }),
    [members, currency, userId],
  );
}

const EMPTY_TITLES: Record<FeedEmptyState, string> = {
  'nothing-logged': 'Nothing logged yet',
  'all-settled': 'All settled up',
  'no-matches': 'No matches',
};

function EmptyFeed({ why }: { why: FeedEmptyState }) {
  return <EmptyState ghost="rows" badge={why === 'all-settled' ? '✓' : '0'} title={EMPTY_TITLES[why]} />;
}

const SHEET_END = RAIL_BOTTOM_INSET + SHEET_BLEED;

const styles = StyleSheet.create({
  sheetTop: {
    backgroundColor: colors.sunk,
    borderTopLeftRadius: radius.lg,
    borderTopRightRadius: radius.lg,
    padding: PAGE_PAD,
    paddingBottom: space[2],
    gap: space[4],
  },
  unsent: { backgroundColor: colors.sunk, paddingHorizontal: PAGE_PAD },
  sheetEnd: {
    flexGrow: 1,
    alignItems: 'center',
    paddingTop: space[4],
    paddingBottom: SHEET_END,
    marginBottom: -SHEET_BLEED,
    backgroundColor: colors.sunk,
  },
});
