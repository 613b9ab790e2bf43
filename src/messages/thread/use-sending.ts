import { useMemo, useState } from 'react';
import { underKeptId } from '@/core/backend/lost-answers';
import { deleteComment, postComment } from '@/core/comments/comments';
import { dataChanged } from '@/core/data/data-changed';
import { isRefusal } from '@/core/problems';
import type { GroupMemberRecord } from '@/core/records';
import { type Message, pendingMessage, type ReplyTarget } from './message-model';

/** Stands in the list until a load brings what is stored under `storedAs`. */
type Copy = Message & { storedAs?: string };

/** The messages as loaded, with those sent from here, which show at once. */
export function useSending({
  groupId,
  expenseId = null,
  authorId,
  members,
  loaded,
  renewed,
}: {
  groupId: string;
  expenseId?: string | null;
  authorId: string | null;
  members: GroupMemberRecord[];
  loaded: readonly Message[] | null;
  renewed: () => Promise<void>;
}) {
  const [copies, setCopies] = useState<readonly Copy[]>([]);
  const [replyingTo, setReplyingTo] = useState<ReplyTarget | null>(null);
  // The next load shows what has arrived although its answer got lost: from then on nothing takes its place.
  const form = useMemo(() => ({ loaded }), [loaded]);

  const send = async (body: string): Promise<void> => {
    if (!authorId) return;
    const answered = replyingTo;
    const parentId = answered?.parentId ?? null;
    const copy = pendingMessage(groupId, expenseId, parentId, authorId, body);
    const replaceBy = (...by: Copy[]) =>
      setCopies((all) => all.flatMap((one) => (one.id === copy.id ? by : one)));
    setCopies((all) => [...all, copy]);
    setReplyingTo(null);
    const comment = { groupId, expenseId, parentId, authorId, body };
    const post = (id: string) => {
      replaceBy({ ...copy, storedAs: id });
      return postComment({ ...comment, id, members });
    };
    try {
      const posted = await underKeptId(comment, post, {
        form,
        takeBack: deleteComment,
        nothingThere: 'WD001',
      });
      replaceBy(posted);
      void renewed().then(() => setCopies((all) => all.filter(({ id }) => id !== posted.id)));
    } catch (error) {
      replaceBy();
      setReplyingTo(answered);
      // What it answers, or its expense, has been deleted: the page still shows it.
      if (isRefusal(error)) dataChanged();
      throw error;
    }
  };
  const known = new Set(loaded?.map(({ id }) => id));
  const messages = [...(loaded ?? []), ...copies.filter(({ id, storedAs = id }) => !known.has(storedAs))];
  return { messages, replyingTo, setReplyingTo, send };
}
