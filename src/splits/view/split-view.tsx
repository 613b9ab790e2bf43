/*
 * Shows one stored split in a sheet, with editing and undoing for its owner. The record passes
 * from the focus loader through `useKeptRecord`, then to the page, which derives the detail, the
 * signed photo addresses and the faces for the card. Undoing holds on to the record before it
 * deletes, and lets go of it only if the deletion does not go through; otherwise the sheet closes
 * with the split still on it.
 */
import { router, useLocalSearchParams } from 'expo-router';
import { View } from 'react-native';
import { recordId } from '@/core/backend/record-id';
import { useFocusData } from '@/core/data/use-focus-data';
import { useKeptRecord } from '@/core/data/use-kept-record';
import { useSignedPhotos } from '@/core/photos/personal-photos';
import { useSession } from '@/core/session/session-provider';
import { activityFeedItem } from '@/money/activity-item';
import type { FriendSplitDetail } from '@/money/friend-split';
import { listed } from '@/money/text';
import { useConfirm } from '@/shell/confirm';
import { useLeave } from '@/shell/navigation/leave';
import { Button, colors, EmptyState, PAGE_PAD, SheetScroll, SheetTop, space, Text } from '@/ui';
import { Press } from '@/ui/controls/press';
import { SkeletonCard } from '@/ui/skeletons';
import { RetryBanner } from '@/ui/states';
import { deleteSplit, fetchSplit, readStoredSplit, type StoredSplit } from '../split-data';
import { SplitCard } from './split-card';
import { splitFaces, withWhom } from './split-people';

/** One bill that was split with friends, as anybody who shares it sees it. */
export function SplitView() {
  const leave = useLeave('/friends');
  const id = recordId(useLocalSearchParams<{ id: string }>().id);
  const loader = useFocusData(async () => (id ? fetchSplit(id) : null), [id]);
  const { loading, error, refresh } = loader;
  // What is drawn is the kept record, not the loader's data. It is also checked first below, so an
  // error shows the retry banner only when there is no split to show, and the empty state needs a
  // load that ended without either.
  const { record: data, keep } = useKeptRecord(loader.data);
  return (
    <View style={{ flex: 1 }}>
      <SheetTop title="Split" onClose={leave} />
      <SheetScroll
        contentContainerStyle={{ gap: space[3], paddingHorizontal: PAGE_PAD, paddingBottom: space[8] }}
      >
        {data ? (
          <Page stored={data} keepShown={keep} />
        ) : error ? (
          <RetryBanner message="Couldn't load this split." onRetry={refresh} />
        ) : loading ? (
          <SkeletonCard lines={4} />
        ) : (
          <EmptyState ghost="page" badge="?" title="Not here any more" hint="This split has been undone." />
        )}
      </SheetScroll>
    </View>
  );
}

type PageProps = {
  stored: StoredSplit;
  /** Lets the split stay on the page while that closes. */
  keepShown: (keep: boolean) => void;
};

function Page({ stored, keepShown }: PageProps) {
  const { session, profile } = useSession();
  const { split, friends, accounts } = stored;
  const detail = readStoredSplit(stored, session?.user.id);
  // The bill's photo and the friends' pictures are signed in one go; the result is looked up by
  // path, as for `photoUrl` below.
  const signed = useSignedPhotos([split.photo_path, ...friends.map(({ avatar_path }) => avatar_path)]);
  const facesOf = splitFaces({
    me: profile,
    friends,
    shares: detail.shares,
    profiles: accounts,
    signed,
  });
  return (
    <>
      <SplitCard
        split={split}
        detail={detail}
        facesOf={facesOf}
        photoUrl={split.photo_path && (signed.get(split.photo_path) ?? null)}
      />
      {split.owner_id === session?.user.id && (
        <OwnerActions split={split} detail={detail} keepShown={keepShown} />
      )}
    </>
  );
}

type OwnerActionsProps = Pick<PageProps, 'keepShown'> &
  Pick<StoredSplit, 'split'> & { detail: FriendSplitDetail };

/**
 * Rendered only where the split's owner is the signed-in user, so the hooks behind undoing don't
 * run for others who share the bill.
 */
function OwnerActions(props: OwnerActionsProps) {
  const { split } = props;
  const undo = useUndo(props);
  return (
    <>
      <Button
        title="Edit"
        variant="secondary"
        onPress={() => router.push({ pathname: '/new-split', params: { edit: split.id } })}
      />
      <Press
        label="Undo this split"
        onPress={() => void undo()}
        style={{ alignSelf: 'center', padding: space[3] }}
        pressedStyle={{ opacity: 0.6 }}
      >
        <Text variant="bodyMedium" color={colors.negative}>
          Undo this split
        </Text>
      </Press>
    </>
  );
}

/**
 * Prepares the card for the confirmation during render and returns the function that asks and
 * deletes.
 */
function useUndo({ split, detail: { shares, totalCents }, keepShown }: OwnerActionsProps) {
  const leave = useLeave('/friends');
  const confirm = useConfirm();
  // Null when no share is the viewer's, which is not the same as a share of 0 cents.
  const own = shares.find(({ name }) => name === 'You')?.cents ?? null;
  // The viewer's share is given only where it differs from the bill: 2000 of 6000 cents is passed
  // on as 2000, while 6000 of 6000 becomes null.
  const item = activityFeedItem({
    id: `split:${split.id}`,
    kind: 'split',
    title: split.description,
    subtitle: withWhom(shares),
    cents: totalCents,
    shareCents: own === totalCents ? null : own,
    currency: 'AUD',
    date: split.spent_on,
    category: null,
    vendor: null,
    splitMode: null,
    payer: null,
    settled: false,
    separator: null,
  });
  return async (): Promise<void> => {
    // Names only the shares tied to a friend record; a share without a `friendId` is left out of
    // the sentence.
    const friends = shares.flatMap(({ friendId, name }) => (friendId ? [name] : []));
    // Has to come before the confirmation, because the deletion runs inside it: a reload that
    // finds the split gone would otherwise swap the page for "Not here any more" while it is
    // closing.
    keepShown(true);
    const gone = await confirm(
      'split.undo',
      { detail: listed(friends, 'and'), card: { kind: 'item', item } },
      { run: () => deleteSplit(split.id) },
    );
    // After a deletion the record stays kept until the sheet is gone. If it was not deleted, the
    // page follows the loader again.
    if (gone) leave();
    else keepShown(false);
  };
}
