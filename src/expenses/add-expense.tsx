import { useLocalSearchParams } from 'expo-router';
import { useEffect, useState } from 'react';
import { View } from 'react-native';
import { recordId } from '@/core/backend/record-id';
import { firstUnready, loadPhase } from '@/core/data/load-phase';
import { useAnswer } from '@/core/data/use-answer';
import { useFocusData } from '@/core/data/use-focus-data';
import { type LoadedGroup, useGroup, useWhoIsHereNow } from '@/core/groups/use-group';
import { signReceiptPhotos } from '@/core/photos/receipt-addresses';
import { useSession } from '@/core/session/session-provider';
import { settleWithin } from '@/core/settle-within';
import { GroupToCome } from '@/shell/fallback/group-to-come';
import { NotFoundState } from '@/shell/fallback/not-found';
import { OfflineNotice, Screen, space } from '@/ui';
import { AppHeader } from '@/ui/headers/app-header';
import { SkeletonCard, SkeletonRows, SkeletonText } from '@/ui/skeletons';
import { fetchStoredExpense } from './expense-data';
import { ExpenseForm } from './form/expense-form';
import { openRefused } from './refused-expense';
import type { StoredExpense } from './stored-expense';

/** Adds an expense, or changes the one that the route names. */
export function AddExpense() {
  const { edit } = useLocalSearchParams<{ edit?: string }>();
  return edit ? <EditExpense key={edit} id={recordId(edit)} /> : <NewExpense />;
}

function NewExpense() {
  useWhoIsHereNow();
  const scope = useGroup();
  const userId = useSession().session?.user.id ?? '';
  const { refused: itemId } = useLocalSearchParams<{ refused?: string }>();
  const refused = useAnswer(itemId, (id) => openRefused(id, userId));
  const isOpening = itemId !== undefined && refused === undefined;
  if (!scope.group || isOpening) return <GroupToCome {...scope} title="Add expense" />;
  return <ExpenseForm scope={scope} editing={null} refused={refused} />;
}

function EditExpense({ id }: { id: string | null }) {
  const load = useFocusData(async () => ({ expense: id ? await fetchStoredExpense(id) : null }), [id]);
  // The form begins with the expense as it was when the screen opened, whatever is loaded later.
  const [expense, setExpense] = useState<StoredExpense | null>(null);
  const loaded = load.data?.expense;
  if (!expense && loaded) setExpense(loaded);

  const [opening, setOpening] = useState(1);
  async function reopen(): Promise<void> {
    const now = id && (await fetchStoredExpense(id).catch(() => null));
    if (!now) return;
    setExpense(now);
    setOpening((count) => count + 1);
  }

  const scope = useGroup(expense?.house_id);
  const isKnown = usePeopleAsTheyAre(scope);
  const photo = usePhotoAddress(expense?.receipt_path);
  if (expense && scope.group && isKnown && photo) {
    const editing = { expense, photoUrl: photo.url, reopen: () => void reopen() };
    return <ExpenseForm key={opening} scope={scope} editing={editing} />;
  }

  const phase = firstUnready(
    loadPhase({ found: expense !== null, loading: load.loading, error: load.error }),
    scope.phase,
  );
  return (
    <Screen scroll={false} header={<AppHeader title="Edit expense" fallback="/" />}>
      {phase === 'notFound' ? (
        <NotFoundState />
      ) : (
        <View style={{ gap: space[4] }}>
          {phase === 'offline' && (
            <OfflineNotice
              error={load.error ?? scope.error}
              onRetry={expense ? scope.refresh : load.refresh}
            />
          )}
          <SkeletonText title lines={1} />
          <SkeletonCard lines={3} />
          <SkeletonRows count={3} />
        </View>
      )}
    </Screen>
  );
}

/** Without a network the form opens with the people known so far. */
const PEOPLE_WAIT_MS = 4000;

/** Whether the group's people have been looked up anew: the open form takes in nobody who comes later. */
function usePeopleAsTheyAre({ group, refresh }: LoadedGroup): boolean {
  const [known, setKnown] = useState<string | null>(null);
  const id = group?.id;
  useEffect(() => {
    if (!id) return;
    let current = true;
    settleWithin(refresh(), PEOPLE_WAIT_MS, undefined).then(() => current && setKnown(id));
    return () => {
      current = false;
    };
  }, [id, refresh]);
  return known !== null && known === id;
}

/** Where the expense's photo can be seen; null until that is known, and without an address when there is none. */
function usePhotoAddress(path: string | null | undefined): { url: string | null } | null {
  const signed = useAnswer(path, async (photo) => {
    const urls = await signReceiptPhotos([photo]).catch(() => null);
    return { url: urls?.get(photo) ?? null };
  });
  return path ? (signed ?? null) : { url: null };
}
