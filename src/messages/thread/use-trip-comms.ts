import { useCallback, useEffect, useRef, useState } from 'react';
import { fetchGroupMessages } from '@/core/comments/comments';
import { createRowKeeper } from '@/core/data/keep-rows';
import { useFocusData } from '@/core/data/use-focus-data';
import type { GroupMemberRecord } from '@/core/records';
import { recall, remember } from '@/platform/plain-store';
import { createSignal } from '@/platform/signal';
import type { MessageComposerHandle } from './message-composer';
import { hasUnread, type Message } from './message-model';
import { useSending } from './use-sending';

export type TripComms = ReturnType<typeof useTripComms>;

const seenKey = (groupId: string) => `hovi:comms-seen:v1:${groupId}`;
/** The trip's page and its thread stand side by side: what one has seen, the other must know. */
const seen = createSignal<[groupId: string, at: string]>();

/** A trip's messages, and whether others have written since this phone last showed them. */
export function useTripComms(groupId: string | null, viewerId: string | null, members: GroupMemberRecord[]) {
  const [keepRows] = useState(() => createRowKeeper<Message>());
  const { data, error, refresh, renewed } = useFocusData(
    async () => keepRows(groupId ? await fetchGroupMessages(groupId) : []),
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
    const stop = seen.listen((group, at) => {
      if (group === groupId) setSeenAt((known) => (known && known >= at ? known : at));
    });
    return () => {
      current = false;
      stop();
    };
  }, [groupId]);

  const newest = fetched.at(-1)?.created_at;
  const markSeen = useCallback(() => {
    if (!groupId || !newest || (seenAt && seenAt >= newest)) return;
    seen.raise(groupId, newest);
    void remember(seenKey(groupId), newest);
  }, [groupId, newest, seenAt]);

  return {
    ...sending,
    composerRef,
    booting: data === null && !error,
    /** Loading has failed, and there is no earlier talk to show in its place. */
    unknown: data === null && error !== null,
    error,
    refresh,
    unread: seenAt !== undefined && hasUnread(fetched, viewerId, seenAt),
    markSeen,
  };
}
