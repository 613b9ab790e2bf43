import type { InboxNotificationRecord } from '@/core/inbox/notifications';
import type { Row } from '@/database';
import { dateStr, recentDay } from '@/money/dates';
import { pickerDateLabel } from '@/ui/days/day-chips';
import type { IconName } from '@/ui/icons/icon';

export const CHAT_KINDS = ['help', 'idea', 'bug'] as const;
export type ChatKind = (typeof CHAT_KINDS)[number];

/** What each kind of conversation is called, and how it opens. */
export const CHAT_COPY: Readonly<Record<ChatKind, { title: string; icon: IconName; prompt: string }>> = {
  help: { title: 'Help Please', icon: 'help-buoy-outline', prompt: 'How can we help?' },
  idea: { title: 'I have an Idea', icon: 'bulb-outline', prompt: 'Great, tell us about it!' },
  bug: { title: 'I found a bug', icon: 'bug-outline', prompt: 'Oh dear, tell us what went wrong…' },
};
export const CHAT_TITLE = 'Chat with us';

/** In one message. */
export const MAX_PHOTOS = 3;

/** A user's conversation with the support team. */
export type SupportThreadRecord = Pick<
  Row<'support_threads'>,
  | 'id'
  | 'created_at'
  // Of either side.
  | 'last_message_at'
  | 'last_team_at'
  // When the user last saw it.
  | 'seen_at'
> & { kind: ChatKind };

/** The phone makes the ids of the user's own. */
export type SupportMessageRecord = Pick<
  Row<'support_messages'>,
  'id' | 'thread_id' | 'author' | 'body' | 'attachment_paths' | 'created_at'
>;

export const isChatKind = (value: unknown): value is ChatKind => CHAT_KINDS.includes(value as ChatKind);

const CHAT_PATH = (threadId: string) => `/chat/${threadId}` as const;

/** The team has written since the user last looked. */
export const threadUnread = ({
  last_team_at,
  seen_at,
}: Pick<SupportThreadRecord, 'last_team_at' | 'seen_at'>) =>
  last_team_at !== null && (seen_at === null || Date.parse(seen_at) < Date.parse(last_team_at));

/** The line that stands for a conversation in a list. */
export const threadPreview = (
  last: Pick<SupportMessageRecord, 'author' | 'body' | 'attachment_paths'> | null,
) => (last ? messagePreview(last.author, last.body, last.attachment_paths.length > 0) : CHAT_TITLE);

/** A message on one line; the team's say whose they are. */
export function messagePreview(author: string, body: string, hasPhotos: boolean): string {
  const text = body.replace(/\s+/g, ' ').trim() || (hasPhotos ? 'Photo' : '');
  return author === 'team' ? `Hovi: ${text}` : text;
}

/** "Today", "Yesterday", "Mon 3 Jun", and with the year when it is another. */
export function dayLabel(time: string, now = new Date()): string {
  const day = dateStr(new Date(time));
  const today = dateStr(now);
  return recentDay(day, today) ?? pickerDateLabel(day, today);
}

type Written = Pick<SupportMessageRecord, 'id' | 'author' | 'created_at'>;

/** What a chat draws, from top to bottom. */
export type ChatEntry<Message extends Written = SupportMessageRecord> =
  | { type: 'day'; key: string; label: string }
  | { type: 'prompt'; key: string; text: string }
  | { type: 'message'; key: string; message: Message; pending: boolean };

/** The messages under their days; the opening prompt stands under the first one. */
export function threadEntries<Message extends Written>(
  kind: string,
  messages: readonly Message[],
  pending: ReadonlySet<string> = new Set(),
  now = new Date(),
): ChatEntry<Message>[] {
  const sorted = [...messages].sort((a, b) => Date.parse(a.created_at) - Date.parse(b.created_at));
  let day = dayLabel(sorted[0]?.created_at ?? now.toISOString(), now);
  const entries: ChatEntry<Message>[] = [
    { type: 'day', key: `day-${day}`, label: day },
    { type: 'prompt', key: 'prompt', text: isChatKind(kind) ? CHAT_COPY[kind].prompt : '' },
  ];
  for (const message of sorted) {
    const label = dayLabel(message.created_at, now);
    if (label !== day) entries.push({ type: 'day', key: `day-${label}-${message.id}`, label });
    day = label;
    entries.push({ type: 'message', key: message.id, message, pending: pending.has(message.id) });
  }
  return entries;
}

/**
 * The inbox with a row for each conversation in place of the notifications about them. A row takes the id of the
 * unread notification that points at it, so that opening the row marks that one as read.
 */
export function withChats(
  notifications: readonly InboxNotificationRecord[],
  threads: readonly (SupportThreadRecord & { last: SupportMessageRecord | null })[],
): InboxNotificationRecord[] {
  const unread = new Map<string, InboxNotificationRecord>();
  for (const notification of notifications) {
    const { kind, read_at, path } = notification;
    if (kind === 'support' && read_at === null && path && !unread.has(path)) unread.set(path, notification);
  }
  const chats = threads.map(({ id, kind, last, last_message_at }): InboxNotificationRecord => {
    const path = CHAT_PATH(id);
    const news = unread.get(path);
    return {
      id: news?.id ?? id,
      house_id: null,
      kind: `chat-${kind}`,
      title: isChatKind(kind) ? CHAT_COPY[kind].title : CHAT_TITLE,
      body: threadPreview(last),
      path,
      actor_id: null,
      created_at: last_message_at,
      read_at: news ? null : last_message_at,
    };
  });
  return [...notifications.filter(({ kind }) => kind !== 'support'), ...chats].sort(
    (a, b) => Date.parse(b.created_at) - Date.parse(a.created_at),
  );
}
