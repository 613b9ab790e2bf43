/*
 * Loads one split by the id in the route and shows it as a receipt to print. Two models are built
 * from the same stored record: one for the screen, and a capped one for sharing, which puts the
 * viewer's own name where their line says "You". Being done navigates away first and then calls
 * releaseSplitSaved for that id.
 */
import { useLocalSearchParams } from 'expo-router';
import { useMemo } from 'react';
import { recordId } from '@/core/backend/record-id';
import { useFocusData } from '@/core/data/use-focus-data';
import { useSession } from '@/core/session/session-provider';
import { buildSplitReceipt, ReceiptPrintScreen } from '@/expense-detail';
import type { FriendSplitOwner } from '@/money/friend-split';
import { goBackOr } from '@/shell/navigation/leave';
import { releaseSplitSaved } from './saved-split';
import { fetchSplit, readStoredSplit, splitCacheKey } from './split-data';
import { splitNames } from './view/split-people';

/** The receipt of a bill that has just been split with friends. */
export function SplitReceipt() {
  const id = recordId(useLocalSearchParams<{ id?: string }>().id);
  const { session, profile } = useSession();
  const { data, loading, error } = useFocusData(async () => (id ? fetchSplit(id) : null), [id], {
    cacheKey: id && splitCacheKey(id),
    minRefetchMs: 0,
  });
  const viewerId = session?.user.id;
  const ownName = profile?.name || 'Me';

  const models = useMemo(() => {
    // Null covers a missing id as well as a load under way; once loading ends without data,
    // `failed` below turns true.
    if (!data) return null;
    const detail = readStoredSplit(data, viewerId);
    // Whoever gets the picture may not be the user.
    const named = (person: FriendSplitOwner) =>
      person.name === 'You' ? { ...person, name: ownName } : person;
    // "You" is replaced before the names are worked out, so the viewer's real name is among those
    // that get shortened together.
    const nameOf = splitNames(detail.shares.map(named));
    return {
      screen: buildSplitReceipt(data.split, detail),
      share: buildSplitReceipt(data.split, detail, {
        capped: true,
        nameOf: (person) => nameOf(named(person)),
      }),
    };
  }, [data, viewerId, ownName]);

  return (
    <ReceiptPrintScreen
      models={models}
      currency="AUD"
      trip={false}
      failed={error !== null || (!loading && !data)}
      onDone={() => {
        goBackOr('/friends');
        if (id) releaseSplitSaved(id);
      }}
    />
  );
}
