import { useState } from 'react';
import { postComment } from '@/core/comments/comments';
import type { GroupMemberRecord } from '@/core/records';
import { type Message, pendingMessage, type ReplyTarget } from './message-model';

/** Sends messages that show at once: a copy stands in the list until the stored one has been read. */
export function useSending({
  groupId,
  expenseId = null,
  authorId,
  members,
  refresh,
}: {
  groupId: string;
  expenseId?: string | null;
  authorId: string | null;
  members: GroupMemberRecord[];
  refresh: () => Promise<void>;
}) {
  const [pending, setPending] = useState<readonly Message[]>([]);
  const [replyingTo, setReplyingTo] = useState<ReplyTarget | null>(null);

  const send = async (body: string): Promise<void> => {
    if (!authorId) return;
    const answered = replyingTo;
    const parentId = answered?.parentId ?? null;
    const copy = pendingMessage(groupId, expenseId, parentId, authorId, body);
    setPending((copies) => [...copies, copy]);
    setReplyingTo(null);
    try {
      await postComment({ groupId, expenseId, parentId, authorId, body, members });
      await refresh();
    } catch (error) {
      setReplyingTo(answered);
      throw error;
    } finally {
      setPending((copies) => copies.filter((one) => one !== copy));
    }
  };
  return { pending, replyingTo, setReplyingTo, send };
}
