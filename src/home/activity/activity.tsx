import { router } from 'expo-router';
import { useEffect, useMemo, useState } from 'react';
import { ActivityIndicator, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { useFocusData } from '@/core/data/use-focus-data';
import { FailedSaves } from '@/core/expenses/failed-saves';
import { fetchLatestSettlement } from '@/core/expenses/settled-expenses';
import { useOfflineQueue } from '@/core/expenses/use-offline-queue';
import type { ExpenseRecord, GroupRecord } from '@/core/records';
import { useActiveMembers, useSession } from '@/core/session/session-provider';
import type { ExpenseItemContext } from '@/money/activity-item';
import { type FeedEmptyState, isFilterEmpty } from '@/money/expense-filter';
import { matchesSearch, searchTokens } from '@/money/expense-search';
import { clearFilters, isDefaultView, noteFilterScope, setFilterPool } from '@/money/expense-view';
import { hapticSelect } from '@/platform/haptics';
import { onBandOf } from '@/shell/tabs/section-band';
import { RAIL_BOTTOM_INSET, SectionPage, SHEET_BLEED, SheetGround, TopZone } from '@/shell/tabs/section-page';
import {
  colors,
  EmptyState,
  Hero,
  OfflineNotice,
  PAGE_PAD,
  radius,
  SkeletonHeroBlock,
  space,
  TAB_HERO,
} from '@/ui';
import { useExpenseFilter, useExpenseSort } from '@/ui/feed';
import { activityChipText } from '@/ui/hero-chip-text';
import { useDriftingHero } from '@/ui/interaction/header';
import { SkeletonFeed } from '@/ui/interaction/skeletons';
import { AppRefreshControl } from '@/ui/interaction/status';
import { peopleOf } from '../people';
import { type FeedItem, feedOf } from './feed-items';
import { FeedLine } from './feed-line';
import { FeedTools } from './feed-tools';
import { SelectionBar, useSelectionBarSpace } from './selection-bar';
import { sinceText } from './since-text';
import { useOpenPeriod } from './use-open-period';
import { useSelection } from './use-selection';

/** How long typing and choosing may pause before the rest of the period is loaded for them. */
const LOAD_ALL_AFTER_MS = 150;
const BAND = onBandOf('activity');
const NONE: ExpenseRecord[] = [];

/** What the house has spent since it last settled up. */
export function Activity() {
  const { house, session } = useSession();
  return house && session && <HouseFeed key={house.id} house={house} userId={session.user.id} />;
}

function HouseFeed({ house, userId }: { house: GroupRecord; userId: string }) {
  const { members } = useSession();
  const active = useActiveMembers();
  const currency = house.currency || 'AUD';
  const context = useMemo<ExpenseItemContext>(() => {
    const { firstNameOf, ...people } = peopleOf(members);
    return { currency, me: userId, nameOf: firstNameOf, ...people };
  }, [members, currency, userId]);

  const period = useOpenPeriod(house.id, userId);
  const latest = useFocusData(() => fetchLatestSettlement(house.id), [house.id, userId], {
    cacheKey: `activity-settled-v2:${userId}:${house.id}`,
    persist: true,
  });
  const queue = useOfflineQueue(house.id);

  const [search, setSearch] = useState('');
  const [settledChoice, setSettledChoice] = useState<boolean | null>(null);
  const filter = useExpenseFilter();
  const sort = useExpenseSort();

  const open = period.expenses;
  const settled = latest.data?.expenses ?? NONE;
  const pool = useMemo(() => [...open, ...settled], [open, settled]);
  const tokens = useMemo(() => searchTokens(search), [search]);
  const searching = tokens.length > 0;
  const searched = useMemo(
    () =>
      searching
        ? pool.filter((expense) => matchesSearch(expense, tokens, { nameOf: context.nameOf, currency }))
        : pool,
    [pool, searching, tokens, context, currency],
  );
  useSharedFilter(userId, house.id, pool, searched);

  const wholeNeeded = searching || !isDefaultView(filter, sort);
  useWholePeriod(period, wholeNeeded);

  const feed = useMemo(
    () =>
      feedOf({
        open,
        settled,
        settlement: latest.data?.settlement ?? null,
        more: period.more,
        searched,
        searching,
        filter,
        sort,
        settledChoice,
        currency,
      }),
    [open, settled, latest.data, period.more, searched, searching, filter, sort, settledChoice, currency],
  );
  const selection = useSelection({
    house,
    userId,
    members: active,
    open,
    shownOpen: feed.shownOpen,
    context,
    reload: period.first.refresh,
  });
  const barSpace = useSelectionBarSpace(selection);

  const reload = () => {
    void latest.refresh();
    return period.first.pullToRefresh();
  };
  const retry = () => {
    if (period.moreFailed) void period.loadMore(true);
    if (period.first.error || latest.error) void reload();
  };
  const known = period.first.data !== null;
  const loading = !known && !period.first.error;
  const failed = period.first.error || latest.error || (period.moreFailed && wholeNeeded);
  const filtered = !isFilterEmpty(filter);

  const openFilter = () => {
    hapticSelect();
    void period.loadMore(true);
    router.push('/filter-expenses');
  };
  const toggleSelecting = () => (selection.ids ? selection.stop() : selection.start());

  const { onScroll, heroStyle, scrollY } = useDriftingHero();
  const head = (
    <>
      <TopZone style={[{ paddingHorizontal: PAGE_PAD }, heroStyle]}>
        {loading && <SkeletonHeroBlock onColor={BAND.text} />}
        {period.first.data && <SpentHero period={period.first.data} currency={currency} />}
      </TopZone>
      <View
        style={{
          backgroundColor: colors.sunk,
          borderTopLeftRadius: radius.lg,
          borderTopRightRadius: radius.lg,
          padding: PAGE_PAD,
          paddingBottom: space[2],
          gap: space[4],
        }}
      >
        {failed && <OfflineNotice onRetry={retry} />}
        {(known || loading) && (
          <FeedTools
            search={search}
            onSearch={setSearch}
            filter={
              pool.length > 0 || filtered
                ? { on: !isDefaultView(filter, sort), onPress: openFilter }
                : undefined
            }
            select={open.length > 0 ? { on: selection.ids !== null, onPress: toggleSelecting } : undefined}
          />
        )}
        <FailedSaves
          failed={queue.failed}
          onRetry={queue.retry}
          onDiscard={queue.discard}
          currencyFor={(group) => (group === house.id ? currency : null)}
        />
        {loading && <SkeletonFeed count={5} style={{ paddingHorizontal: 0 }} />}
        {known && feed.empty && <EmptyFeed why={feed.empty} />}
      </View>
    </>
  );

  return (
    <SectionPage routeName="activity">
      <SheetGround scrollY={scrollY} />
      <Animated.FlatList<FeedItem>
        data={known ? feed.items : []}
        keyExtractor={({ key }) => key}
        renderItem={({ item }) => (
          <FeedLine
            item={item}
            context={context}
            selectedIds={selection.ids}
            barredIds={selection.barred}
            onSelect={selection.toggle}
            onStartSelecting={selection.start}
            onToggleSettled={setSettledChoice}
          />
        )}
        ListHeaderComponent={head}
        ListFooterComponent={
          <View
            style={{
              flexGrow: 1,
              alignItems: 'center',
              paddingTop: space[4],
              paddingBottom: RAIL_BOTTOM_INSET + SHEET_BLEED + barSpace,
              marginBottom: -SHEET_BLEED,
              backgroundColor: colors.sunk,
            }}
          >
            {period.loadingMore && <ActivityIndicator color={colors.textMuted} />}
          </View>
        }
        ListFooterComponentStyle={{ flexGrow: 1 }}
        contentContainerStyle={{ flexGrow: 1 }}
        refreshControl={
          <AppRefreshControl refreshing={period.first.refreshing} onRefresh={reload} tintColor={BAND.muted} />
        }
        onScroll={onScroll}
        scrollEventThrottle={16}
        onEndReached={() => {
          if (!wholeNeeded) void period.loadMore();
        }}
        onEndReachedThreshold={0.5}
        initialNumToRender={8}
        windowSize={7}
        keyboardShouldPersistTaps="handled"
      />
      {selection.ids && (
        <SelectionBar selection={selection} currency={currency} filtering={searching || filtered} />
      )}
    </SectionPage>
  );
}

type SpentHeroProps = {
  period: { total: number; count: number; since: string | null };
  currency: string;
};

function SpentHero({ period, currency }: SpentHeroProps) {
  return (
    <Hero
      label="Spent this period"
      labelColor={BAND.muted}
      dollars={period.total}
      currency={currency}
      color={BAND.text}
      variant="title1"
      block={TAB_HERO}
      chip={activityChipText(sinceText(period.since), period.count)}
    />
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

/** Lets the filter sheet count in what this feed holds. Nobody finds another house's filter, or one from before. */
function useSharedFilter(
  userId: string,
  houseId: string,
  all: readonly ExpenseRecord[],
  searched: readonly ExpenseRecord[],
): void {
  useEffect(() => void noteFilterScope(userId, houseId), [userId, houseId]);
  useEffect(() => setFilterPool({ all, searched }), [all, searched]);
  useEffect(() => clearFilters, []);
}

/** Loads the rest of the period once search, filter or order need all of it. */
function useWholePeriod(
  { more, loadMore, loadingMore, moreFailed }: ReturnType<typeof useOpenPeriod>,
  needed: boolean,
): void {
  const due = needed && more && !loadingMore && !moreFailed;
  useEffect(() => {
    if (!due) return;
    const timer = setTimeout(() => void loadMore(true), LOAD_ALL_AFTER_MS);
    return () => clearTimeout(timer);
  }, [due, loadMore]);
}
