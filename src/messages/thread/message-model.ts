import { useMemo } from 'react';
import type { ExpenseCommentRecord } from '@/core/comments/comments';
import type { GroupMemberRecord } from '@/core/records';
import { textOrder } from '@/money/text';

/** Comments under an expense and messages to a group are one kind of row. */
export type Message = ExpenseCommentRecord;

export type MessageContext = {
  viewerId: string | null;
  /** Those who left included. */
  byId: ReadonlyMap<string, GroupMemberRecord>;
  /** Handles that show as mentions, in small letters. */
  knownHandles: ReadonlySet<string>;
  canModerate: boolean;
};

export function messageContext(
  members: readonly GroupMemberRecord[],
  viewerId: string | null,
): MessageContext {
  const byId = new Map(members.map((member) => [member.user_id, member]));
  const viewer = viewerId ? byId.get(viewerId) : undefined;
  return {
    viewerId,
    byId,
    knownHandles: new Set(
      members.flatMap(({ profile }) => (profile?.username ? [profile.username.toLowerCase()] : [])),
    ),
    canModerate: viewer?.role === 'admin' && !viewer.left_at,
  };
}

export const useMessageContext = (members: readonly GroupMemberRecord[], viewerId: string | null) =>
  useMemo(() => messageContext(members, viewerId), [members, viewerId]);

/** What a quote shows of the message that is answered. */
export type MessageQuote = { name: string; body: string; expense: string | null };
export type ReplyTarget = { parentId: string; expenseId: string | null; quote: MessageQuote };

export const authorName = (member: GroupMemberRecord | undefined) => member?.short_name || 'Someone';

export const oneLine = (text: string) => text.replace(/\s+/g, ' ').trim();

/** The oldest first. */
export const flatLog = (messages: readonly Message[]): Message[] =>
  [...messages].sort((a, b) => textOrder(a.created_at, b.created_at));

export const messagesById = (messages: readonly Message[]): ReadonlyMap<string, Message> =>
  new Map(messages.map((message) => [message.id, message]));

/** Null for a message that answers none; `original` is null when the answered one is gone. */
export function quoteOf(
  message: Message,
  byId: ReadonlyMap<string, Message>,
): { original: Message | null } | null {
  if (message.parent_id) return { original: byId.get(message.parent_id) ?? null };
  return message.parent_deleted ? { original: null } : null;
}

export const quotedFrom = (message: Message, { byId }: MessageContext): MessageQuote => ({
  name: authorName(byId.get(message.author_id)),
  body: message.body,
  expense: message.expense_id ? (message.expenses?.description ?? null) : null,
});

export const replyFor = (message: Message, context: MessageContext): ReplyTarget => ({
  parentId: message.id,
  expenseId: message.expense_id,
  quote: quotedFrom(message, context),
});

const PENDING = 'pending-';
export const isPendingMessage = ({ id }: Pick<Message, 'id'>) => id.startsWith(PENDING);

/** Stands in the list while its message is on the way. */
export const pendingMessage = (
  groupId: string,
  expenseId: string | null,
  parentId: string | null,
  authorId: string,
  body: string,
): Message => ({
  id: `${PENDING}${Date.now()}`,
  house_id: groupId,
  expense_id: expenseId,
  parent_id: parentId,
  parent_deleted: false,
  author_id: authorId,
  body,
  mentions: [],
  created_at: new Date().toISOString(),
});

export const canDeleteMessage = (message: Message, { viewerId, canModerate }: MessageContext) =>
  viewerId !== null && !isPendingMessage(message) && (message.author_id === viewerId || canModerate);

/** Whether others have written since the viewer last looked. */
export const hasUnread = (messages: readonly Message[], viewerId: string | null, seenAt: string | null) =>
  messages.some(
    ({ author_id, created_at }) => author_id !== viewerId && (seenAt === null || created_at > seenAt),
  );

/** The "@" word that is being typed before the cursor; null when there is none. */
export function mentionQuery(text: string, cursor: number): { start: number; query: string } | null {
  const found = /(^|[^a-z0-9_])@([a-z0-9_]+)$/i.exec(text.slice(0, cursor));
  if (!found) return null;
  return { start: cursor - found[2]!.length - 1, query: found[2]!.toLowerCase() };
}
