import { useState } from 'react';
import { postComment } from '@/core/comments/comments';
import type { GroupMemberRecord } from '@/core/records';
import { type Message, pendingMessage, type ReplyTarget } from './message-model';

/** Sends messages that show at once: a copy stands in the list until `renewed` has read the stored one. */
export function useSending({
  groupId,
  expenseId = null,
  authorId,
  members,
  renewed,
}: {
  groupId: string;
  expenseId?: string | null;
  authorId: string | null;
  members: GroupMemberRecord[];
  renewed: () => Promise<void>;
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
    const replaceBy = (...stored: Message[]) =>
      setPending((copies) => copies.flatMap((one) => (one === copy ? stored : one)));
    try {
      const posted = await postComment({ groupId, expenseId, parentId, authorId, body, members });
      replaceBy(posted);
      void renewed().then(() => setPending((copies) => copies.filter(({ id }) => id !== posted.id)));
    } catch (error) {
      replaceBy();
      setReplyingTo(answered);
      throw error;
    }
  };
  /** The list as loaded, with what it doesn't hold yet. */
  const withSent = (messages: readonly Message[]): Message[] => [
    ...messages,
    ...pending.filter(({ id }) => !messages.some((message) => message.id === id)),
  ];
  return { withSent, replyingTo, setReplyingTo, send };
}
