import { useCallback, useEffect, useRef, useState } from 'react';
import { AppState } from 'react-native';
import { onDataChanged, onFreshnessAsked } from '@/core/data/data-changed';
import { useSession } from '@/core/session/session-provider';
import {
  discardPending,
  type FlushCounts,
  failedExpenses,
  flushQueue,
  onQueueChanged,
  pendingExpenses,
  retryPending,
} from './offline-queue';
import type { QueueItem } from './queue-items';

type Lists = { pending: QueueItem[]; failed: QueueItem[] };
const EMPTY: Lists = { pending: [], failed: [] };

/**
 * The signed-in user's queued expenses: those of one group that wait, and all that failed. It sends what waits when
 * it starts, whenever the app comes back, somebody asks for fresh data, or another write has got through.
 */
export function useOfflineQueue(groupId?: string | null) {
  const userId = useSession().session?.user.id ?? null;
  const [lists, setLists] = useState(EMPTY);
  const newest = useRef(0);

  const reload = useCallback(async () => {
    newest.current += 1;
    const own = newest.current;
    const [pending, failed] = await Promise.all([
      groupId && userId ? pendingExpenses(groupId, userId) : [],
      userId ? failedExpenses(userId) : [],
    ]);
    // An older answer may be another user's.
    if (own === newest.current) setLists({ pending, failed });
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
    const flushQuietly = () => {
      // What could not be read or sent now is tried again at the next return to the app.
      if (!stopped) flush().catch(() => {});
    };
    reload()
      .catch(() => {})
      .then(flushQuietly);
    const foreground = AppState.addEventListener('change', (state) => {
      if (state === 'active') flushQuietly();
    });
    const stopListening = [
      onFreshnessAsked(flushQuietly),
      onDataChanged(flushQuietly),
      onQueueChanged(() => void reload().catch(() => {})),
    ];
    return () => {
      stopped = true;
      foreground.remove();
      for (const stop of stopListening) stop();
    };
  }, [reload, flush]);

  return { ...lists, flush, retry, discard };
}
