import { useCallback, useEffect, useRef, useState } from 'react';
import { onDataChanged, onFreshnessAsked } from '@/core/data/data-changed';
import { useSession } from '@/core/session/session-provider';
import { onComingBack } from '@/platform/app-front';
import {
  discardPending,
  type FlushCounts,
  failedExpenses,
  flushQueue,
  isAnyWaiting,
  onQueueChanged,
  pendingExpenses,
  retryPending,
} from './offline-queue';
import type { QueueItem } from './queue-items';
import { onSentChanged, type SentExpense, sentExpenses } from './sent-expenses';

type Lists = { pending: QueueItem[]; failed: QueueItem[]; sent: SentExpense[] };
const EMPTY: Lists = { pending: [], failed: [], sent: [] };
/** Nothing tells of a network that is good again. */
const NEXT_TRY_MS = 20_000;

/**
 * The signed-in user's queued expenses: those that wait, of one group or of every one, and all that failed. It sends
 * what waits when it starts, whenever the app comes back, somebody asks for fresh data, or another write has got
 * through, and every now and then while something still waits. Beside what waits stands what has been sent and is still
 * missing in `shown`, the screen's own list of stored expenses.
 */
export function useOfflineQueue(groupId?: string | null, shown?: readonly { id: string }[] | null) {
  const userId = useSession().session?.user.id ?? null;
  const [lists, setLists] = useState(EMPTY);
  const newest = useRef(0);

  const reload = useCallback(async () => {
    newest.current += 1;
    const own = newest.current;
    const [pending, failed, sent] = await Promise.all([
      userId ? pendingExpenses(groupId, userId) : [],
      userId ? failedExpenses(userId) : [],
      userId ? sentExpenses(groupId, userId) : [],
    ]);
    // An older answer may be another user's.
    if (own === newest.current) setLists({ pending, failed, sent });
  }, [groupId, userId]);

  const flush = useCallback(async (): Promise<FlushCounts> => {
    const counts = userId ? await flushQueue(userId) : { saved: 0, failed: 0 };
    await reload();
    return counts;
  }, [userId, reload]);

  const retry = useCallback(
    async (itemId: string) => {
      if (!userId) return;
      await retryPending(itemId, userId);
      await reload();
    },
    [userId, reload],
  );

  const discard = useCallback(
    async (itemId: string) => {
      await discardPending(itemId);
      await reload();
    },
    [reload],
  );

  useEffect(() => {
    let stopped = false;
    let next: ReturnType<typeof setTimeout> | undefined;
    const flushQuietly = () => {
      if (!stopped)
        flush()
          .catch(() => {})
          .then(sendLater);
    };
    const sendLater = async () => {
      const isNeeded = userId !== null && (await isAnyWaiting(userId).catch(() => false));
      clearTimeout(next);
      if (isNeeded && !stopped) next = setTimeout(flushQuietly, NEXT_TRY_MS);
    };
    reload()
      .catch(() => {})
      .then(flushQuietly);
    const stopListening = [
      onComingBack(flushQuietly),
      onFreshnessAsked(flushQuietly),
      onDataChanged(flushQuietly),
      onSentChanged(() => void reload().catch(() => {})),
      onQueueChanged(
        () =>
          void reload()
            .catch(() => {})
            .then(sendLater),
      ),
    ];
    return () => {
      stopped = true;
      clearTimeout(next);
      for (const stop of stopListening) stop();
    };
  }, [userId, reload, flush]);

  const { failed } = lists;
  const there = new Set(shown?.map(({ id }) => id));
  // One whose answer got lost is stored, and still waits.
  const waiting = lists.pending.filter(({ payload }) => !payload.id || !there.has(payload.id));
  const known = new Set([...waiting.map(({ payload }) => payload.id), ...there]);
  const missing = shown ? lists.sent.filter(({ id }) => !known.has(id)) : [];
  return { pending: [...missing, ...waiting], failed, flush, retry, discard };
}
