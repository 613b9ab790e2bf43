/*
 * Shows one trip by its link. Trip loads the group and chooses between a blank wait, a not-found
 * state and the page itself; an ended trip whose data is current goes on to the settle-up instead.
 * OpenTrip holds the page's data, offline queue, live updates, tab and toast, and one collapse
 * object ties the header, the scroll view and the floating controls together. The page's data is
 * read again through reload: after queued expenses were saved, on live events, on a retry and when
 * a late joiner was added.
 */
import { router, useFocusEffect, useLocalSearchParams } from 'expo-router';
import { type Ref, useCallback, useEffect, useState } from 'react';
import { ScrollView, View } from 'react-native';
import type Animated from 'react-native-reanimated';
import { useAnimatedRef } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { recordId } from '@/core/backend/record-id';
import { useFocusData } from '@/core/data/use-focus-data';
import { useOfflineQueue } from '@/core/expenses/use-offline-queue';
import { peopleOf } from '@/core/groups/people';
import { type LoadedGroup, useGroup } from '@/core/groups/use-group';
import { useGroupRealtime } from '@/core/live/use-group-realtime';
import type { GroupRecord } from '@/core/records';
import { useSession } from '@/core/session/session-provider';
import { useTripComms } from '@/messages';
import { formatMoney } from '@/money/money';
import { personLabel } from '@/money/person-labels';
import { ChecklistTab } from '@/routines/checklist';
import { NotFoundState } from '@/shell/fallback/not-found';
import { goBackOr } from '@/shell/navigation/leave';
import { BOTTOM_INSET, Chip, colors, OfflineNotice, PAGE_PAD, SheetScroll, space } from '@/ui';
import { clipped } from '@/ui/base/clipped';
import { useHeaderCollapse } from '@/ui/headers';
import { AppHeader } from '@/ui/headers/app-header';
import { SkeletonFeed } from '@/ui/skeletons';
import { LateJoinerCard } from '../late-joiners/late-joiner-card';
import { useLateJoins } from '../late-joiners/use-late-joins';
import { tripPhase } from '../model/trip-rules';
import { AddedToast, useTripToast } from './added-toast';
import { tripBurstPlan } from './burst-plan';
import { ExpensesTab } from './expenses-tab';
import { FloatingControls } from './floating-controls';
import { PeopleTab } from './people-tab';
import { TRIP_BAR, TRIP_HEADER_ESTIMATE, TripHeader } from './trip-header';
import { fetchTripPage } from './trip-page-data';
import { TripPayments } from './trip-payments';
import { useFreshIds } from './use-fresh-ids';
import { LINK_DELAY_MS, openItem, openTalk, TRIP_TABS, useTripTab } from './use-trip-tab';

const leave = () => goBackOr('/travel');

/** For an answer on a network that seems to be there. */
const LONGEST_WAIT_MS = 2000;

/** The page of one trip. */
export function Trip() {
  const { id, tab, item } = useLocalSearchParams();
  const [tripId, itemId] = [recordId(id), recordId(item)];
  const loaded = useGroup(tripId);
  const { group } = loaded;
  const ended = group !== null && tripPhase(group) === 'ended';
  // The settle-up can't be reached without a network, but what is kept of this page can.
  const leadsOn = ended && loaded.isCurrent;
  // Holds the page back only while an ended trip may still turn out to be current. An error ends
  // the wait at once.
  const waits = useWaits(ended && !loaded.isCurrent && !loaded.error);

  useFocusEffect(
    useCallback(() => {
      if (!leadsOn || !tripId) return;
      // Replaces this page instead of adding to the history, so that going back from the settle-up
      // doesn't land here and lead forward again.
      router.replace({ pathname: '/trip-settle', params: { group: tripId } });
      // What was said last is often read when the trip is over.
      if (tab === 'comms') setTimeout(() => openTalk(tripId), LINK_DELAY_MS);
      // Neither timer is cleared when the focus goes: the replace above takes this page away, and
      // a clean-up would cancel the step to the talk or the item.
      if (tab === 'checklist' && itemId) setTimeout(() => openItem(tripId, itemId), LINK_DELAY_MS);
    }, [leadsOn, tripId, tab, itemId]),
  );
  // Stays blank while the replace is under way too, so OpenTrip doesn't mount and start its loads
  // for a page that is about to go.
  if (leadsOn || waits) return <View style={{ flex: 1, backgroundColor: colors.bg }} />;
  // The id is compared as well, so a group that belongs to another link is never shown under this
  // one.
  if (!tripId || group?.id !== tripId || group.type !== 'trip')
    return <NoTrip {...loaded} known={tripId !== null} />;
  // The key mounts the page afresh for another trip, so the tab, the toast, the fresh marks and
  // the header's height don't carry over.
  return <OpenTrip key={tripId} {...loaded} trip={group} />;
}

/** Whether to wait on, which nobody does for long. */
function useWaits(wanted: boolean): boolean {
  // Once the time is up this stays true for as long as the page is mounted, so the wait can't
  // blank it a second time.
  const [isOver, setOver] = useState(false);
  useEffect(() => {
    if (!wanted) return;
    const timer = setTimeout(() => setOver(true), LONGEST_WAIT_MS);
    return () => clearTimeout(timer);
  }, [wanted]);
  return wanted && !isOver;
}

/**
 * Without a usable id it shows the not-found state at once, with no retry. With one, loading or an
 * error shows the skeleton, and not found comes only after a load that ended without an error.
 */
function NoTrip({ loading, error, refresh, known }: LoadedGroup & { known: boolean }) {
  return (
    <View style={{ flex: 1, backgroundColor: colors.bg }}>
      <AppHeader backLabel="Back" onBack={leave} />
      {known && error && (
        <OfflineNotice
          error={error}
          onRetry={refresh}
          style={{ marginTop: space[4], marginHorizontal: PAGE_PAD }}
        />
      )}
      {known && (loading || error) ? <SkeletonFeed count={4} /> : <NotFoundState />}
    </View>
  );
}

/** All three fit side by side on a page 360 wide; on narrower ones they scroll. */
const CHIP_GAP = 6;

function OpenTrip({ trip, members, active, loading, refresh }: LoadedGroup & { trip: GroupRecord }) {
  const me = useSession().session?.user.id ?? '';
  const comms = useTripComms(trip.id, me, members);
  // The key holds the user as well as the trip, because the payments depend on who is asking.
  const page = useFocusData(() => fetchTripPage(trip.id, me), [trip.id, me], {
    cacheKey: `trip-page:${me}:${trip.id}`,
    persist: ({ expenses = [], payments = [], invites = [] }) => ({
      expenses,
      payments,
      invites,
    }),
    longList: 'expenses',
    minRefetchMs: 0,
  });
  const lateJoins = useLateJoins(trip, me, active);
  // While the late joins load, the page counts as not loaded, so expenses, payments and invites
  // appear together with them and not before.
  const data = lateJoins.loading ? null : page.data;
  const expenses = data?.expenses ?? null;
  // The queue gets the loaded expenses, an empty list if the load failed, or else the falsy error
  // itself. That keeps "not known yet" apart from "none".
  const queue = useOfflineQueue(trip.id, expenses ?? (page.error && []));
  // Null leaves the last seen list as it is. The first list passed on marks nothing as new, and a
  // later one marks only the ids that the one before it lacked: after a and b, a list of a, b and
  // c marks c.
  const { fresh, forget } = useFreshIds(page.fresh ? expenses : null);
  const [tab, setTab] = useTripTab(trip.id);
  const [toast, setToast] = useTripToast();

  // The callbacks below depend on these functions and not on the objects that hold them. An object
  // made anew on each render would set off the focus effect each time.
  const { flush } = queue;
  const { refresh: refreshPage } = page;
  const { refresh: refreshLateJoins } = lateJoins;
  const reload = useCallback(async () => {
    await Promise.all([refreshPage(), refreshLateJoins()]);
  }, [refreshPage, refreshLateJoins]);
  useFocusEffect(
    useCallback(() => {
      // Each time the page gets the focus, the queue is sent first, and the page is read again
      // only if that saved something. Reading before the flush would miss the expenses just sent.
      flush()
        .then(({ saved }) => (saved ? reload() : undefined))
        .catch(() => {});
    }, [flush, reload]),
  );

  useGroupRealtime(trip.id, {
    // The plan tells which parts a burst of events touches, so the page, the talk and the group
    // are read again only as needed.
    onBurst(events) {
      const plan = tripBurstPlan(events, me);
      if (plan.refetch) void reload();
      if (plan.comms) void comms.refresh();
      if (plan.group) void refresh();
      if (plan.added) setToast(addedText(plan.added));
    },
    // Changes made before the channel was joined bring no event here, so all three are read once
    // more.
    onJoined() {
      void reload();
      void comms.refresh();
      void refresh();
    },
  });
  // Works on the raw record of an event, whose fields may be missing: the payer falls back to the
  // creator, the amount to 0 and the currency to AUD.
  function addedText({ paid_by, created_by, amount }: Record<string, unknown>): string {
    const person = personLabel(String(paid_by ?? created_by ?? ''), me, peopleOf(members).nameOf);
    return `${person} added ${formatMoney(Number(amount ?? 0), trip.currency || 'AUD')}`;
  }

  const scroll = useAnimatedRef<Animated.ScrollView>();
  const collapse = useHeaderCollapse(scroll);
  const { top, bottom } = useSafeAreaInsets();
  const [headerHeight, setHeaderHeight] = useState(0);
  // The scroll view starts below the folded bar, so this is how far the open header reaches beyond
  // that. A header of 300 with an inset of 50 and a bar of 56 gives 194. The estimate already
  // leaves out the system bar, so only the measured height loses the inset.
  const spacer = (headerHeight ? headerHeight - top : TRIP_HEADER_ESTIMATE) - TRIP_BAR;

  // The content is at least a viewport plus the spacer tall, so even a short tab can scroll the
  // whole spacer away. The toast has a key so that a new one mounts afresh and doesn't just change
  // the text of the one on show.
  return (
    <View style={[{ flex: 1, backgroundColor: colors.bg }, clipped]}>
      <TripHeader
        group={trip}
        collapse={collapse}
        onBack={leave}
        onSettings={() => router.push({ pathname: '/trip-settings', params: { group: trip.id } })}
        onExpandedHeight={setHeaderHeight}
      />
      <SheetScroll
        ref={scroll as Ref<ScrollView>}
        onLayout={collapse.onViewportLayout}
        // Below the header, which comes first for the keyboard and screen readers.
        style={{ flex: 1, marginTop: top + TRIP_BAR, zIndex: -1 }}
        contentContainerStyle={{
          // The header can fold only when there is something to scroll.
          minHeight: collapse.viewportHeight + spacer,
          paddingHorizontal: PAGE_PAD,
          paddingBottom: BOTTOM_INSET + bottom,
        }}
      >
        <View style={{ height: spacer }} />
        {/* The checklist loads by itself, and has a notice of its own. */}
        {page.error && tab !== 'checklist' && (
          <OfflineNotice error={page.error} onRetry={reload} style={{ marginTop: space[4] }} />
        )}
        <TripPayments
          trip={trip}
          me={me}
          payments={data?.payments ?? []}
          style={{ marginTop: space[4], marginBottom: 0 }}
        />
        <LateJoinerCard
          trip={trip}
          me={me}
          members={members}
          active={active}
          expenses={expenses}
          lateJoins={lateJoins}
          onAdded={reload}
          style={{ marginTop: space[4] }}
        />
        <ScrollView
          horizontal
          showsHorizontalScrollIndicator={false}
          keyboardShouldPersistTaps="handled"
          style={{ flexGrow: 0, marginHorizontal: -PAGE_PAD }}
          contentContainerStyle={{ gap: CHIP_GAP, paddingVertical: space[4], paddingHorizontal: PAGE_PAD }}
        >
          {TRIP_TABS.map(({ key, label, icon }) => (
            <Chip
              key={key}
              label={label}
              icon={icon}
              selected={key === tab}
              onPress={() => {
                setTab(key);
                // Marks of new expenses last until a tab is pressed, even the one already open.
                forget();
                // All tabs share this scroll view, so a new tab would otherwise open at the offset
                // of the last one.
                scroll.current?.scrollTo({ y: 0, animated: false });
              }}
            />
          ))}
        </ScrollView>
        {tab === 'expenses' && (
          <ExpensesTab
            trip={trip}
            me={me}
            members={members}
            expenses={expenses}
            loading={!expenses && !page.error}
            fresh={fresh}
            queue={queue}
            offset={collapse.offset}
          />
        )}
        {tab === 'people' && (
          <PeopleTab
            trip={trip}
            me={me}
            members={members}
            active={active}
            invites={data?.invites ?? []}
            loading={loading}
          />
        )}
        {tab === 'checklist' && me !== '' && (
          <ChecklistTab
            groupId={trip.id}
            me={me}
            members={members}
            onKeepInView={(bottomEdge, keyboardTop) => {
              // With a bottom edge at 620, a margin of 12 and the keyboard's top at 600, the
              // overlap is 32, and the page scrolls 32 further than it stands. At zero or less the
              // piece is already in view, and nothing moves.
              const overlap = bottomEdge + space[3] - keyboardTop;
              if (overlap <= 0) return;
              const y = Math.max(0, collapse.offset.value + overlap);
              scroll.current?.scrollTo({ y, animated: true });
            }}
          />
        )}
      </SheetScroll>
      {toast && <AddedToast key={toast.key} text={toast.text} top={headerHeight} collapse={collapse} />}
      <FloatingControls
        tripId={trip.id}
        offset={collapse.offset}
        reduced={collapse.reduced}
        unread={comms.unread}
      />
    </View>
  );
}
