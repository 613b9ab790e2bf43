/*
 * Shows the staff what was announced, each item as a card with its reach and reactions. The
 * session is asked first: while it loads there is a skeleton, and for somebody who isn't staff the
 * page shows not found, with no list mounted and so nothing fetched. The mounted list still treats
 * a refusal by the backend as not found, while another failure with no rows offers a retry.
 */
import { View } from 'react-native';
import { REACTIONS } from '@/core/announcements/reactions';
import { useFocusData } from '@/core/data/use-focus-data';
import { plural } from '@/money/text';
import { colors, EmptyState, PAGE_PAD, Row, radius, space, Text } from '@/ui';
import { SkeletonRows } from '@/ui/skeletons';
import { AppRefreshControl } from '@/ui/states';
import { dayLabel } from '../chat/chat-words';
import { HqList, HqPage, isRefused, useIsStaff } from './hq-page';
import { fetchHqAnnouncements, type HqAnnouncement } from './hq-service';
import { hqReactionList } from './hq-words';

const TITLE = 'Announcements';
/**
 * A kind that isn't listed here appears under its raw name, through the fallback in
 * `AnnouncementCard`.
 */
const KINDS: Readonly<Record<string, string>> = { announcement: 'Service notice', news: 'News & offers' };

/** What went out to everybody, and how it was received. */
export function HqAnnouncements() {
  const isStaff = useIsStaff();
  // The list is a component of its own because its data hook can't be called conditionally;
  // mounting it is what starts the fetch.
  if (isStaff) return <AnnouncementList />;
  // `isStaff` is null or false from here on. Null keeps the skeleton; false makes `HqPage` drop
  // its children for the not-found state.
  return (
    <HqPage title={TITLE} notFound={isStaff === false}>
      <View style={{ paddingHorizontal: PAGE_PAD }}>
        <Loading />
      </View>
    </HqPage>
  );
}

function AnnouncementList() {
  // The skeleton, the error and the empty state all sit in `ListEmptyComponent`, so they show only
  // without rows. An error while rows are present leaves them in place, unless it is a refusal,
  // which replaces the whole list.
  const { data, loading, error, refresh, refreshing, pullToRefresh } = useFocusData(fetchHqAnnouncements);
  return (
    <HqPage title={TITLE} notFound={isRefused(error)}>
      <HqList
        data={data ?? []}
        keyExtractor={({ id }) => id}
        renderItem={({ item }) => <AnnouncementCard a={item} />}
        ListEmptyComponent={
          loading ? <Loading /> : <NoAnnouncements failed={error !== null} onRetry={refresh} />
        }
        refreshControl={<AppRefreshControl refreshing={refreshing} onRefresh={pullToRefresh} />}
        contentContainerStyle={{ paddingHorizontal: PAGE_PAD, paddingTop: space[6], paddingBottom: space[8] }}
      />
    </HqPage>
  );
}

/**
 * The closing count is the `total` that the service sent, not a sum of the chips shown before it.
 */
function AnnouncementCard({ a }: { a: HqAnnouncement }) {
  const reactions = hqReactionList(a.reactions, REACTIONS);
  // A reach of 0 yields `false`, which the later `filter(Boolean)` removes. News that reached 12
  // people reads "News & offers", the day and "Reached 12"; with 0 it ends after the day.
  const meta = [KINDS[a.kind] ?? a.kind, dayLabel(a.created_at), a.reached > 0 && `Reached ${a.reached}`];
  return (
    <View
      style={{
        gap: space[2],
        padding: space[4],
        marginBottom: space[3],
        borderWidth: 1,
        borderColor: colors.hairline,
        borderRadius: radius.md,
        backgroundColor: colors.card,
      }}
    >
      <Text variant="caption" color={colors.textFaint}>
        {meta.filter(Boolean).join(' · ')}
      </Text>
      {a.title && <Text>{a.title}</Text>}
      <Text variant="caption" color={colors.textMuted} numberOfLines={3}>
        {a.body}
      </Text>
      {reactions.length === 0 ? (
        <Text variant="caption" color={colors.textFaint}>
          No reactions yet
        </Text>
      ) : (
        <Row style={{ flexWrap: 'wrap', gap: space[2] }}>
          {reactions.map(({ emoji, n }) => (
            <View
              key={emoji}
              accessible
              accessibilityLabel={`${emoji} ${n}`}
              style={{
                paddingHorizontal: space[2],
                paddingVertical: space[1],
                borderRadius: radius.full,
                backgroundColor: colors.sunk,
              }}
            >
              <Text variant="caption">{`${emoji} ${n}`}</Text>
            </View>
          ))}
          <Text variant="caption" color={colors.textMuted}>
            {plural(a.total, 'reaction')}
          </Text>
        </Row>
      )}
    </View>
  );
}

/**
 * Serves both waits, for the session and for the data. It has no side padding, so each place that
 * uses it supplies `PAGE_PAD`.
 */
const Loading = () => <SkeletonRows count={2} carded avatar={0} />;

function NoAnnouncements({ failed, onRetry }: { failed: boolean; onRetry: () => void }) {
  // The failure is tested first, since a failed load also leaves the list empty and would
  // otherwise read as if nothing had ever been sent.
  return failed ? (
    <EmptyState
      ghost="page"
      badge="!"
      title="Couldn’t load announcements"
      hint="Check your connection."
      action={{ title: 'Try again', onPress: onRetry }}
    />
  ) : (
    <EmptyState
      ghost="rows"
      badge="0"
      title="No announcements yet"
      hint="Send one from Hovi HQ → Send an announcement."
    />
  );
}
