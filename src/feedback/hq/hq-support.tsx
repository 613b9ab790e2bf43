/*
 * Shows the staff a list of support conversations, with chips that choose between all of them and
 * those that wait. A check of the viewer comes first, and the list with its data hook is mounted
 * only once that check says yes. The chosen filter lives here and goes down to the hook, which
 * hands back rows, the waiting count, the load state and the calls that fetch more. A refusal from
 * the server ends in the same not-found page as a failed staff check.
 */
import { router } from 'expo-router';
import { useState } from 'react';
import { avatarSize, Chip, EmptyState, PAGE_PAD, Row, space } from '@/ui';
import { SkeletonRows } from '@/ui/skeletons';
import { AppRefreshControl } from '@/ui/states';
import { HqList, HqPage, isRefused, useIsStaff } from './hq-page';
import { HqThreadRow } from './hq-rows';
import type { HqFilter } from './hq-service';
import { useHqThreads } from './use-hq-threads';

/** Every user's conversation with the support team, for those who answer. */
export function HqSupport() {
  const isStaff = useIsStaff();
  // The list is a component of its own because hooks can't be called conditionally: this way
  // nothing is fetched for a viewer who isn't known to be staff.
  if (isStaff) return <ThreadList />;
  // Only an exact false means not found. While the answer is still open, the skeleton stays.
  return (
    <HqPage title="Support" notFound={isStaff === false}>
      <Loading />
    </HqPage>
  );
}

function ThreadList() {
  const [filter, setFilter] = useState<HqFilter>('all');
  const { threads, waiting, loading, error, refreshing, ...list } = useHqThreads(filter);
  return (
    <HqPage title="Support" notFound={isRefused(error)}>
      <HqList
        data={threads}
        ListHeaderComponent={<Filters filter={filter} onChoose={setFilter} waiting={waiting} />}
        keyExtractor={({ id }) => id}
        renderItem={({ item }) => (
          <HqThreadRow thread={item} onPress={() => router.push(`/hq/support/${item.id}`)} />
        )}
        ListEmptyComponent={
          loading ? <Loading bare /> : <NoThreads filter={filter} error={error} onRetry={list.refresh} />
        }
        onEndReached={list.loadMore}
        onEndReachedThreshold={0.5}
        refreshControl={<AppRefreshControl refreshing={refreshing} onRefresh={list.pullToRefresh} />}
        contentContainerStyle={{ paddingHorizontal: PAGE_PAD, paddingBottom: space[8] }}
      />
    </HqPage>
  );
}

type FiltersProps = { filter: HqFilter; onChoose: (filter: HqFilter) => void; waiting: number };

function Filters({ filter, onChoose, waiting }: FiltersProps) {
  return (
    <Row style={{ gap: space[2], paddingBottom: space[3] }}>
      <Chip label="All" selected={filter === 'all'} onPress={() => onChoose('all')} />
      <Chip
        label={waiting > 0 ? `Waiting · ${waiting}` : 'Waiting'}
        selected={filter === 'waiting'}
        onPress={() => onChoose('waiting')}
      />
    </Row>
  );
}

const Loading = ({ bare = false }: { bare?: boolean }) => (
  <SkeletonRows count={3} carded avatar={avatarSize.xs} style={!bare && { paddingHorizontal: PAGE_PAD }} />
);

type NoThreadsProps = { filter: HqFilter; error: Error | null; onRetry: () => void };

function NoThreads({ filter, error, onRetry }: NoThreadsProps) {
  // The error goes first, since a failed load leaves the list just as empty as a real lack of
  // chats.
  if (error) {
    return (
      <EmptyState
        ghost="page"
        badge="!"
        title="Couldn’t load Support"
        hint="Check your connection."
        action={{ title: 'Try again', onPress: onRetry }}
      />
    );
  }
  return filter === 'waiting' ? (
    <EmptyState ghost="chat" badge="✓" title="Nothing waiting on us" hint="Every chat has an answer." />
  ) : (
    <EmptyState
      ghost="chat"
      badge="0"
      title="No chats yet"
      hint="When someone uses Chat with us, it shows up here."
    />
  );
}
