/*
 * Puts together the signed-in user's start page from server data, the offline queue and the
 * session. One load supplies balances, cards and recent money, while the queue adds expenses that
 * failed or still wait to be sent. A single scroll position is written by the scroll view and read
 * by both the map and the masthead, so the two move with the same gesture. The cards appear as
 * their data comes in, and the activity list at the end handles its own loading, empty and failed
 * states.
 */
import { type Href, router } from 'expo-router';
import { useCallback, useMemo } from 'react';
import { View } from 'react-native';
import Animated, { useAnimatedScrollHandler, useSharedValue } from 'react-native-reanimated';
import { FailedSaves } from '@/core/expenses/failed-saves';
import type { QueueItem } from '@/core/expenses/queue-items';
import { useOfflineQueue } from '@/core/expenses/use-offline-queue';
import { peopleOf } from '@/core/groups/people';
import type { GroupRecord } from '@/core/records';
import { useSession } from '@/core/session/session-provider';
import { lacksAddress, SetHomeMapPrompt } from '@/house';
import { HomeAlerts } from '@/messages';
import type { ActivityRow } from '@/money/activity-item';
import { useDutyReminders } from '@/routines/rosters';
import { UnpaidCards } from '@/settle';
import { onBandOf } from '@/shell/tabs/section-band';
import { SectionPage, SectionSheet, TOP_ZONE_HEIGHT, TopZone } from '@/shell/tabs/section-page';
import { EmptyState, OfflineNotice, PAGE_PAD, SectionTitle, space } from '@/ui';
import { FadeIn } from '@/ui/base/fade-in';
import { SkeletonFeed } from '@/ui/skeletons';
import { AppRefreshControl } from '@/ui/states';
import { AddFriendCard } from './balance/add-friend-card';
import { BalanceCard } from './balance/balance-card';
import { requestLines } from './cards/change-requests';
import { ChangeRequestsCard } from './cards/change-requests-card';
import { InvitationsCard } from './cards/invitations-card';
import { PaymentsToCheckCard } from './cards/payments-to-check-card';
import { TripsNow } from './cards/trips-now';
import type { HomeData } from './home-data';
import { HomeMap } from './home-map';
import { Masthead } from './masthead';
import { ActivityFeed } from './recent/activity-feed';
import { activityRows } from './recent/activity-rows';
import { UnsentActivity } from './recent/unsent-activity';
import { Tiles } from './tiles/tiles';
import { useHome } from './use-home';

/** Where the user stands, what waits for them, and what they come to do. */
export function Home() {
  const { house, session } = useSession();
  // Without a session nothing is rendered, so the hooks of the page below always have a real user
  // id. The house may still be null, and then the house parts of the page are left out.
  return session && <HomePage house={house} userId={session.user.id} />;
}

function HomePage({ house, userId }: { house: GroupRecord | null; userId: string }) {
  const home = useHome(house, userId);
  useDutyReminders(house, userId);
  const { data, card } = home;
  // Three states go to the queue: the loaded expenses, an empty list once loading has failed
  // without data, and null while the answer is still open. Turning null into an empty list too
  // early would hide that the server has not answered yet.
  const queue = useOfflineQueue(null, data?.activity.expenses ?? (home.failed ? [] : null));
  const { members } = useSession();
  // Memoised because photoOf goes down to the memoised activity rows; a new lookup on each render
  // would make all of them render again.
  const people = useMemo(() => peopleOf(members), [members]);
  // Requests belong to a house, so without one the list is empty and the card stays away. Before
  // the data is there, an empty list is read instead.
  const requests = house
    ? requestLines(data?.changeRequests ?? [], { viewerId: userId, members, firstNameOf: people.nameOf })
    : [];

  const scrollY = useSharedValue(0);
  // The handler runs on the UI thread and writes a shared value, not React state, so scrolling
  // moves the map and the masthead without rendering the page again.
  const onScroll = useAnimatedScrollHandler((event) => {
    scrollY.value = event.contentOffset.y;
  });
  const band = onBandOf('index');

  // A failed load doesn't hide what is already known: the notice and the data-driven cards are
  // tested separately and can stand together. The balance card also shows while booting, and the
  // invitation to add a friend needs the state 'none' as well as an empty list of views. The
  // recent section goes away just when there is no data, the load has failed and nothing is
  // pending, since its title would then stand over nothing.
  return (
    <SectionPage routeName="index">
      <HomeMap house={house} scrollY={scrollY} />
      <Animated.ScrollView
        onScroll={onScroll}
        scrollEventThrottle={16}
        refreshControl={
          <AppRefreshControl
            refreshing={home.refreshing}
            onRefresh={home.pullToRefresh}
            tintColor={band.muted}
          />
        }
        contentContainerStyle={{ flexGrow: 1 }}
      >
        <TopZone pointerEvents="box-none">
          {house && lacksAddress(house) && (
            <SetHomeMapPrompt
              height={TOP_ZONE_HEIGHT - 2 * space[4]}
              muted={band.muted}
              onPress={() => router.push('/house-address')}
            />
          )}
        </TopZone>
        <SectionSheet style={{ paddingTop: PAGE_PAD }}>
          <View style={{ paddingHorizontal: PAGE_PAD, gap: space[4] }}>
            <Masthead scrollY={scrollY}>
              {card.booting || card.views.length > 0 ? (
                <BalanceCard
                  views={card.views}
                  initialKey={card.initialKey}
                  booting={card.booting}
                  onChange={card.store}
                  onOpen={({ href, section }) =>
                    section ? router.navigate(href as Href) : router.push(href as Href)
                  }
                />
              ) : (
                card.state === 'none' && <AddFriendCard onPress={() => router.push('/people')} />
              )}
              <Tiles
                house={house}
                openShopping={home.openShopping}
                liveAlerts={home.liveAlerts}
                isAway={home.isAway}
                onTrip={home.activeTrips.length > 0}
              />
            </Masthead>
            <FailedSaves failed={queue.failed} onRetry={queue.retry} onDiscard={queue.discard} />
            {home.failed && <OfflineNotice error={home.error} onRetry={home.retry} />}
            {data && data.invites.length > 0 && <InvitationsCard invites={data.invites} />}
            {requests.length > 0 && <ChangeRequestsCard lines={requests} />}
            <PaymentsToCheckCard userId={userId} />
            {home.activeTrips.length > 0 && <TripsNow trips={home.activeTrips} />}
            {data && (
              <UnpaidCards
                settlements={data.unpaid}
                marked={home.marked}
                onMark={home.keep}
                refresh={home.renewed}
              />
            )}
            {data && data.alerts.length > 0 && (
              <FadeIn delay={60}>
                <HomeAlerts alerts={data.alerts} viewerId={userId} />
              </FadeIn>
            )}
          </View>
          {(data || !home.failed || queue.pending.length > 0) && (
            <>
              <View style={{ paddingHorizontal: PAGE_PAD }}>
                <SectionTitle
                  action={
                    house ? { label: 'View all', onPress: () => router.navigate('/activity') } : undefined
                  }
                >
                  Recent activity
                </SectionTitle>
              </View>
              <RecentActivity
                userId={userId}
                houseId={house?.id ?? null}
                activity={data?.activity}
                loading={!home.failed}
                pending={queue.pending}
                photoOf={people.photoOf}
              />
            </>
          )}
        </SectionSheet>
      </Animated.ScrollView>
    </SectionPage>
  );
}

type RecentActivityProps = {
  userId: string;
  houseId: string | null;
  /**
   * Undefined until a load has succeeded; an empty result is an object with empty lists, which is
   * a different case.
   */
  activity: HomeData['activity'] | undefined;
  /**
   * True as long as the load has not failed, so also after the data has arrived; it has a meaning
   * just while activity is undefined.
   */
  loading: boolean;
  pending: readonly QueueItem[];
  photoOf: (userId: string) => string | null;
};

function RecentActivity({ userId, houseId, activity, loading, pending, photoOf }: RecentActivityProps) {
  // The rows keep their identity until the user, the house or the sources change, which lets the
  // memoised feed rows skip renders that come from the queue or the page.
  const rows = useMemo(
    () => (activity ? activityRows({ viewerId: userId, houseId, ...activity }) : []),
    [userId, houseId, activity],
  );
  // Has no dependencies, so the feed rows get the same function on every render.
  const open = useCallback((row: ActivityRow) => router.push(row.href as Href), []);
  // Needs loaded data: while loading, or after a failure, nobody can tell that there is no
  // activity. One unsent expense is enough to keep the empty state away, as it is activity too.
  if (activity && !rows.length && !pending.length) {
    return <EmptyState ghost="balance" badge="0" title="No money moving yet" />;
  }
  // Unsent items stand above the server's rows and learn whether any rows follow. After a failure
  // without data the skeleton is left out, so that pending items stand alone and no placeholder
  // waits forever.
  return (
    <>
      <UnsentActivity pending={pending} followed={rows.length > 0} />
      {!activity && loading && <SkeletonFeed count={3} />}
      <ActivityFeed rows={rows} photoOf={photoOf} onPress={open} />
    </>
  );
}
