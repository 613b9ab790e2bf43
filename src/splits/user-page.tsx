/*
 * Opens the ledger between the signed-in user and the account named in the route. The user's own
 * id is redirected to the profile; for another, the profile, the ledger row and the friend names
 * load together, and either a profile or a row is enough to show the ledger. Otherwise a
 * placeholder stands in, which is told whether the load came back empty or failed.
 */
import { Redirect, useLocalSearchParams } from 'expo-router';
import { recordId } from '@/core/backend/record-id';
import { useFocusData } from '@/core/data/use-focus-data';
import { useKeptRecord } from '@/core/data/use-kept-record';
import { fetchPublicProfile } from '@/core/people/profiles';
import { useSession } from '@/core/session/session-provider';
import {
  FriendLedgerScreen,
  fetchFriendNames,
  fetchLedgerRowForUser,
  LedgerPageToCome,
} from '@/friends/page';

/** The page of another account: the ledger that the user has with them, or could have. */
export function UserPage() {
  const id = recordId(useLocalSearchParams<{ id: string }>().id);
  const me = useSession().session?.user.id ?? '';
  if (id && id === me) return <Redirect href="/profile" />;
  return <OtherUser userId={id} viewerId={me} />;
}

function OtherUser({ userId, viewerId }: { userId: string | null; viewerId: string }) {
  const { data, error, refresh } = useFocusData(async () => {
    if (!userId) return { profile: null, row: null, friends: [] };
    // A failed profile lookup counts as no profile, so an existing row still opens the page; a
    // failure of either other request fails the whole load.
    const [profile, row, friends] = await Promise.all([
      fetchPublicProfile({ id: userId }).catch(() => null),
      fetchLedgerRowForUser(viewerId, userId),
      fetchFriendNames(viewerId),
    ]);
    return { profile, row, friends };
  }, [userId, viewerId]);
  const { record, keep } = useKeptRecord(data);
  if (record?.profile || record?.row) {
    return <FriendLedgerScreen {...record} onChanged={refresh} keepShown={keep} />;
  }
  return <LedgerPageToCome missing={data !== null} error={error} onRetry={refresh} />;
}
