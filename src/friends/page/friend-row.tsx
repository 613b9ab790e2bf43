import { Redirect } from 'expo-router';
import { View } from 'react-native';
import { useFocusData } from '@/core/data/use-focus-data';
import { useKeptRecord } from '@/core/data/use-kept-record';
import { useSession } from '@/core/session/session-provider';
import { NotFoundState } from '@/shell/fallback/not-found';
import { colors, OfflineNotice, PAGE_PAD } from '@/ui';
import { AppHeader } from '@/ui/headers/app-header';
import { fetchOwnFriendRow } from '../ledger/direct-ledger-data';
import { fetchFriendNames } from '../ledger/ledger-data';
import { FriendLedgerScreen } from './friend-ledger';
import { ledgerGround } from './ledger-frame';
import { LedgerChatSkeleton } from './ledger-skeletons';

/** The page of somebody in the viewer's ledger; `friendId` is null when the link can't name anybody. */
export function FriendRowScreen({ friendId }: { friendId: string | null }) {
  const viewerId = useSession().session?.user.id ?? '';
  const { data, error, refresh } = useFocusData(async () => {
    const [row, friends] = await Promise.all([
      friendId ? fetchOwnFriendRow(friendId) : null,
      fetchFriendNames(viewerId),
    ]);
    return { row, friends };
  }, [friendId, viewerId]);
  const { record, keep } = useKeptRecord(data?.row ? data : null);
  const row = record?.row;
  // The page of an account has more to show.
  if (row?.linked_user_id) return <Redirect href={`/user/${row.linked_user_id}`} />;
  if (row) {
    return (
      <FriendLedgerScreen
        row={row}
        profile={null}
        friends={record.friends}
        onChanged={refresh}
        keepShown={keep}
      />
    );
  }
  return <LedgerPageToCome missing={data !== null} error={error} onRetry={refresh} />;
}

type LedgerPageToComeProps = {
  /** There is nobody to show. */
  missing: boolean;
  /** Why it could not be loaded. */
  error: Error | null;
  onRetry: () => void;
};

/** What stands in the place of a person's page until the person is known. */
export function LedgerPageToCome({ missing, error, onRetry }: LedgerPageToComeProps) {
  return (
    <View style={{ flex: 1, backgroundColor: colors.bg }}>
      <AppHeader variant="dark" background={ledgerGround()} fallback="/friends" />
      {missing ? (
        <NotFoundState />
      ) : error ? (
        <View style={{ padding: PAGE_PAD }}>
          <OfflineNotice error={error} onRetry={onRetry} />
        </View>
      ) : (
        <LedgerChatSkeleton />
      )}
    </View>
  );
}
