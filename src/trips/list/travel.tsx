/*
 * Shows the user's trips in sections by phase, with what they owe or are owed on each, and any
 * trip invites above them. One load fetches trips, money and invites together and keeps them under
 * a key of the user. `Trips` then sorts the trips into phases by today's date and looks up each
 * balance by trip id. The buttons to join or start a trip float over the list, which is why the
 * list ends in extra space.
 */
import { router } from 'expo-router';
import type { ReactNode } from 'react';
import { ScrollView, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useFocusData } from '@/core/data/use-focus-data';
import { fetchMyTripMoney, type TripMoney } from '@/core/groups/balances';
import { fetchMyGroups } from '@/core/groups/groups';
import { fetchMyHouseInvites, type MyHouseInviteRow } from '@/core/invitations/group-invitations';
import type { GroupRecord } from '@/core/records';
import { useSession } from '@/core/session/session-provider';
import { todayStr } from '@/money/dates';
import { formatCents } from '@/money/money';
import { plural } from '@/money/text';
import {
  BOTTOM_INSET,
  Button,
  Card,
  colors,
  EmptyState,
  elevation,
  iconSize,
  OfflineNotice,
  PAGE_PAD,
  Row,
  SectionTitle,
  space,
  Text,
  TightText,
  type,
} from '@/ui';
import { Press } from '@/ui/controls/press';
import { AppHeader } from '@/ui/headers/app-header';
import { Icon } from '@/ui/icons/icon';
import { SkeletonRows } from '@/ui/skeletons';
import { AppRefreshControl } from '@/ui/states';
import { useToastsAbove } from '@/ui/toasts';
import { TripCard } from '../model/trip-card';
import { phaseIcon, type TripPhase, tripPhase } from '../model/trip-rules';
import { useTripsIntro } from './use-trips-intro';

/**
 * Sections appear in this order, and a trip is listed only if its phase is among them.
 */
const SECTIONS: readonly { phase: TripPhase; title: string }[] = [
  { phase: 'active', title: 'NOW' },
  { phase: 'planning', title: 'COMING UP' },
  { phase: 'ended', title: 'PAST' },
];

/** All trips of the user: on now, coming up and past. */
export function Travel() {
  useTripsIntro();
  // Undefined without a session, and then there is no cache key either, so nothing is kept under a
  // key that lacks its user.
  const userId = useSession().session?.user.id;
  const { data, loading, error, refreshing, refresh, pullToRefresh } = useFocusData(
    async () => {
      // Trips and money are both needed, so if either fails the whole load fails. Invites are an
      // extra: their failure counts as having none and doesn't hide the trips.
      const [trips, money, invites] = await Promise.all([
        fetchMyGroups('trip'),
        fetchMyTripMoney(),
        fetchMyHouseInvites().catch((): MyHouseInviteRow[] => []),
      ]);
      // The invites cover other kinds of house too, and those don't belong on this page.
      return { trips, money, invites: invites.filter(({ house_type }) => house_type === 'trip') };
    },
    [userId],
    {
      cacheKey: userId && `trips:${userId}`,
      // Puts in an empty value for whatever is lacking: `invites.length` and `money.get` below
      // would throw on undefined.
      persist: ({ trips = [], money = new Map(), invites = [] }) => ({ trips, money, invites }),
      minRefetchMs: 0,
    },
  );
  const { bottom } = useSafeAreaInsets();

  // An error doesn't replace the list: the notice stands above whatever data there is.
  // `FloatingButtons` comes after the scroll view and so lies on top of it; the bottom padding
  // lets the last trip scroll clear of the buttons.
  return (
    <View style={{ flex: 1, backgroundColor: colors.bg }}>
      <AppHeader title="Trips" />
      <ScrollView
        refreshControl={<AppRefreshControl refreshing={refreshing} onRefresh={pullToRefresh} />}
        contentContainerStyle={{
          paddingHorizontal: PAGE_PAD,
          paddingTop: space[2],
          paddingBottom: BOTTOM_INSET + bottom,
        }}
      >
        {error && <OfflineNotice error={error} onRetry={refresh} style={{ marginBottom: space[4] }} />}
        <Press
          label="How trips work"
          reach={8}
          onPress={() => router.push('/trip-intro?replay=1')}
          style={{ alignSelf: 'flex-start', marginBottom: space[4] }}
          pressedStyle={{ opacity: 0.5 }}
        >
          <Text variant="captionMedium" color={colors.textMuted}>
            How trips work
          </Text>
        </Press>
        {data && data.invites.length > 0 && <Invitations invites={data.invites} />}
        {loading && <SkeletonRows carded tile avatar={52} count={3} />}
        {data && <Trips trips={data.trips} money={data.money} />}
      </ScrollView>
      <FloatingButtons />
    </View>
  );
}

type TripsProps = { trips: GroupRecord[]; money: ReadonlyMap<string, TripMoney> };

function Trips({ trips, money }: TripsProps) {
  // Read once for all sections, so that a trip can't fall into two of them, or into none, if
  // midnight passes in between.
  const today = todayStr();
  if (!trips.length) return <EmptyState ghost="trip" badge="0" title="No trips yet" />;
  return SECTIONS.map(({ phase, title }) => {
    // Keeps the order in which the trips were fetched. A phase without trips gives false below,
    // which draws nothing, so its heading goes too.
    const inPhase = trips.filter((trip) => tripPhase(trip, today) === phase);
    return (
      inPhase.length > 0 && (
        <View key={phase}>
          <SectionHead phase={phase}>{title}</SectionHead>
          {inPhase.map((trip) => (
            <TripCard
              key={trip.id}
              trip={trip}
              summary={standing(money.get(trip.id)?.cents ?? 0, trip.currency)}
              onPress={() => router.push(`/trip/${trip.id}`)}
            />
          ))}
        </View>
      )
    );
  });
}

/** "You owe $78.97"; nothing for whoever is square. */
function standing(cents: number, currency: string): string | undefined {
  // A trip without an entry in the map arrives here as 0 and gets no summary, just like one that
  // is settled.
  if (cents === 0) return undefined;
  // The sign only picks the words: -7897 becomes "You owe" with 78.97, and 7897 "You’re owed" with
  // the same amount.
  return `${cents < 0 ? 'You owe' : 'You’re owed'} ${formatCents(Math.abs(cents), currency)}`;
}

function SectionHead({ phase, children }: { phase: TripPhase; children: string }) {
  const icon = phaseIcon(phase);
  // Phases without an icon take the plain section title; the row below is the same kind of heading
  // with an icon in front, and so names itself a header for screen readers.
  if (!icon) return <SectionTitle>{children}</SectionTitle>;
  return (
    <Row style={{ gap: space[2], marginTop: space[7], marginBottom: space[2] }}>
      <Icon name={icon} size={type.micro.lineHeight} color={colors.textMuted} />
      <Text variant="micro" color={colors.textMuted} accessibilityRole="header">
        {children}
      </Text>
    </Row>
  );
}

/**
 * The whole card is a single button to the page of invites. Its rows can't be pressed one by one,
 * "View" included, and the label gives their number instead of reading each. An empty inviter name
 * reads as "Someone", as a missing one does.
 */
function Invitations({ invites }: { invites: MyHouseInviteRow[] }) {
  return (
    <Press
      label={`${plural(invites.length, 'trip invite')} waiting`}
      onPress={() => router.push('/house-invites')}
      pressedStyle={{ opacity: 0.75 }}
    >
      <Card pad="compact" style={{ gap: space[2], borderColor: colors.tripAccent }}>
        <Row style={{ gap: space[2] }}>
          <Icon name="mail-open-outline" size={iconSize.sm} color={colors.textMuted} />
          <Text variant="micro" color={colors.textMuted}>
            YOU’RE INVITED
          </Text>
        </Row>
        {invites.map(({ id, inviter_name, house_name }) => (
          <Row key={id} style={{ gap: space[2] }}>
            <Text variant="caption" style={{ flex: 1 }}>
              {inviter_name || 'Someone'} invited you to {house_name}
            </Text>
            <Text variant="caption" color={colors.textMuted}>
              View
            </Text>
            <Icon name="arrow-forward" size={iconSize.sm} color={colors.textMuted} />
          </Row>
        ))}
      </Card>
    </Press>
  );
}

function FloatingButtons() {
  const { bottom } = useSafeAreaInsets();
  // Gets the layout of the button row, so that toasts can keep above it.
  const toastsAbove = useToastsAbove();
  // With `box-none` the row itself takes no touches, only the buttons in it do: a drag that starts
  // in the gap between them still reaches the list. The safe area is added to the padding to keep
  // the buttons off the screen's bottom edge.
  return (
    <TightText>
      <Row
        onLayout={toastsAbove}
        pointerEvents="box-none"
        style={{
          position: 'absolute',
          left: 0,
          right: 0,
          bottom: 0,
          gap: space[3],
          paddingHorizontal: PAGE_PAD,
          paddingBottom: PAGE_PAD + bottom,
        }}
      >
        <Floating>
          <Button
            title="Join trip"
            variant="secondary"
            icon="ticket-outline"
            onPress={() => router.push('/join-trip')}
            style={slim}
          />
        </Floating>
        <Floating>
          <Button
            title="Start trip"
            icon="airplane-outline"
            onPress={() => router.push('/new-trip')}
            style={slim}
          />
        </Floating>
      </Row>
    </TightText>
  );
}

/**
 * Less padding at the sides leaves more room for the titles, as the two buttons share one row.
 */
const slim = { paddingHorizontal: space[3] };

/**
 * `flex: 1` gives both buttons the same width whatever their titles. The filled background keeps
 * the list from showing through.
 */
const Floating = ({ children }: { children: ReactNode }) => (
  <View style={[{ flex: 1, borderRadius: 10, backgroundColor: colors.card }, elevation.float]}>
    {children}
  </View>
);
