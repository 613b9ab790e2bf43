import { useCallback, useEffect, useRef, useState } from 'react';
import { fetchGroupMessages } from '@/core/comments/comments';
import { useFocusData } from '@/core/data/use-focus-data';
import type { GroupMemberRecord } from '@/core/records';
import { recall, remember } from '@/platform/plain-store';
import type { MessageComposerHandle } from './message-composer';
import { hasUnread } from './message-model';
import { useSending } from './use-sending';

export type TripComms = ReturnType<typeof useTripComms>;

const seenKey = (groupId: string) => `hovi:comms-seen:v1:${groupId}`;
/** The trip's page and its thread stand side by side: what one has seen, the other must know. */
const seenListeners = new Set<(groupId: string, at: string) => void>();

/** A trip's messages, and whether others have written since this phone last showed them. */
export function useTripComms(groupId: string | null, viewerId: string | null, members: GroupMemberRecord[]) {
  const { data, error, refresh, renewed } = useFocusData(
    async () => (groupId ? fetchGroupMessages(groupId) : []),
    [groupId],
  );
  const fetched = data ?? [];
  const sending = useSending({ groupId: groupId ?? '', authorId: viewerId, members, loaded: data, renewed });
  const composerRef = useRef<MessageComposerHandle>(null);

  // Undefined until it has been read.
  const [seenAt, setSeenAt] = useState<string | null>();
  useEffect(() => {
    if (!groupId) return;
    let current = true;
    void recall(seenKey(groupId)).then((stored) => current && setSeenAt(stored));
    const follow = (group: string, at: string) => {
      if (group === groupId) setSeenAt((known) => (known && known >= at ? known : at));
    };
    seenListeners.add(follow);
    return () => {
      current = false;
      seenListeners.delete(follow);
    };
  }, [groupId]);

  const newest = fetched.at(-1)?.created_at;
  const markSeen = useCallback(() => {
    if (!groupId || !newest || (seenAt && seenAt >= newest)) return;
    for (const listener of seenListeners) listener(groupId, newest);
    void remember(seenKey(groupId), newest);
  }, [groupId, newest, seenAt]);

  return {
    ...sending,
    composerRef,
    booting: data === null && !error,
    refresh,
    unread: seenAt !== undefined && hasUnread(fetched, viewerId, seenAt),
    markSeen,
  };
}
