/*
 * Lists the alerts of a house in two sections, live ones before ended ones. HousePage supplies the
 * house and the viewer, a single fetch loads both sections, and the expiry test splits them at
 * render. The error banner does not replace the sections, so it can stand above rows whenever data
 * is present. Pressing a row opens that alert, and the floating button opens the form for a new
 * one.
 */
import { router } from 'expo-router';
import { ScrollView, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useFocusData } from '@/core/data/use-focus-data';
import { HousePage } from '@/shell/fallback/house-page';
import { BOTTOM_INSET, colors, EmptyState, FAB, PAGE_PAD, space, Text } from '@/ui';
import { FadeIn } from '@/ui/base/fade-in';
import { SkeletonCard } from '@/ui/skeletons';
import { AppRefreshControl, RetryBanner } from '@/ui/states';
import { fetchAllAlerts } from './alert-data';
import { useAlertPeople } from './alert-people';
import { AlertRow } from './alert-row';
import { alertSeenCount, type HouseAlertRecord, isAlertExpired } from './alert-rules';

/**
 * Multiplied by the row's index, so the fourth row of a section waits 3 × 45 = 135. The index
 * starts from zero in each section, so both begin to appear together.
 */
const ROW_DELAY_MS = 45;

/** The alerts of the house: those that still hold, then those that have ended. */
export function Alerts() {
  return (
    <HousePage title="House alerts">
      {({ id }, userId) => <AlertList houseId={id} viewerId={userId} />}
    </HousePage>
  );
}

/**
 * Skeletons need both data and error to be absent. The empty state needs a loaded list of length
 * zero, so a fetch that is pending or failed without data isn't mistaken for a house with no
 * alerts.
 */
function AlertList({ houseId, viewerId }: { houseId: string; viewerId: string }) {
  const safe = useSafeAreaInsets();
  const { data, error, refreshing, refresh, pullToRefresh } = useFocusData(
    () => fetchAllAlerts(houseId),
    [houseId],
  );
  // Missing data gives two empty lists, so neither heading is drawn. Filtering keeps the order of
  // the fetch within each section.
  const live = data?.filter((alert) => !isAlertExpired(alert)) ?? [];
  const ended = data?.filter((alert) => isAlertExpired(alert)) ?? [];
  return (
    <>
      <ScrollView
        contentContainerStyle={{ padding: PAGE_PAD, paddingBottom: BOTTOM_INSET + safe.bottom }}
        refreshControl={<AppRefreshControl refreshing={refreshing} onRefresh={() => void pullToRefresh()} />}
      >
        {error && (
          <RetryBanner
            message="Couldn't load the alerts."
            onRetry={refresh}
            style={{ marginBottom: space[4] }}
          />
        )}
        {!data && !error && (
          <View style={{ gap: space[3] }}>
            <SkeletonCard lines={2} />
            <SkeletonCard lines={2} />
          </View>
        )}
        {data?.length === 0 && <EmptyState ghost="rows" badge="0" title="No alerts yet" />}
        {live.length > 0 && (
          <>
            <SectionHead label="Live now" live first />
            <Rows alerts={live} viewerId={viewerId} />
          </>
        )}
        {ended.length > 0 && (
          <>
            <SectionHead label="No longer shown" first={live.length === 0} />
            <Rows alerts={ended} viewerId={viewerId} />
          </>
        )}
      </ScrollView>
      <FAB icon="add" label="Send an alert" onPress={() => router.push('/new-alert')} />
    </>
  );
}

/**
 * The faces leave out the sender and anyone who isn't among the current members. With sender A,
 * members A and B, and views by A, B and C, only B's face remains. An alert without views gives no
 * faces.
 */
function Rows({ alerts, viewerId }: { alerts: readonly HouseAlertRecord[]; viewerId: string }) {
  const { members, nameOf, shortNameOf, photoOf } = useAlertPeople();
  // The count and the faces both get this same list, so the two judge membership alike.
  const memberIds = members.map(({ user_id }) => user_id);
  const person = (userId: string) => ({ name: nameOf(userId), avatarUrl: photoOf(userId) });
  return alerts.map((alert, index) => (
    <FadeIn key={alert.id} delay={index * ROW_DELAY_MS}>
      <AlertRow
        alert={alert}
        viewerId={viewerId}
        {...person(alert.sender)}
        shortName={shortNameOf(alert.sender)}
        seen={alertSeenCount(alert, memberIds)}
        seenPeople={(alert.views ?? [])
          .filter(({ user_id }) => user_id !== alert.sender && memberIds.includes(user_id))
          .map(({ user_id }) => person(user_id))}
        onPress={() => router.push(`/alert/${alert.id}`)}
      />
    </FadeIn>
  ));
}

/**
 * The topmost heading passes first to drop its upper margin. The ended section does so only when
 * no live section stands above it.
 */
function SectionHead({
  label,
  live = false,
  first = false,
}: {
  label: string;
  live?: boolean;
  first?: boolean;
}) {
  return (
    <View
      style={{
        flexDirection: 'row',
        alignItems: 'center',
        gap: space[2],
        marginTop: first ? 0 : space[7],
        marginBottom: space[2],
      }}
    >
      {live && <View style={{ width: 6, height: 6, borderRadius: 3, backgroundColor: colors.accent }} />}
      <Text variant="micro" role="heading" color={colors.textMuted}>
        {label}
      </Text>
    </View>
  );
}
