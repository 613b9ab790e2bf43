import type { IconName } from '@/ui/icons/icon';
import { CHAT_COPY, isChatKind, messagePreview } from '../chat/chat-words';

/** A user's conversation as the staff see it. */
export type HqThread = {
  id: string;
  /** One of the kinds of chats, or an older one. */
  kind: string;
  person: { id: string; name: string | null; username: string | null; avatar_url: string | null } | null;
  /** The person deleted their account. */
  deleted: boolean;
  /** For an answer. */
  waiting: boolean;
  done_at: string | null;
  old_feedback: boolean;
  last: { body: string; photos: boolean | number; author: 'user' | 'team' } | null;
  last_message_at: string;
};

export type HqMessage = {
  id: string;
  thread_id: string;
  author: 'user' | 'team';
  body: string;
  attachment_paths: string[];
  app_version: string | null;
  platform: string | null;
  created_at: string;
};

const KIND_LABELS: Readonly<Record<string, string>> = { help: 'Help', idea: 'Idea', bug: 'Bug' };

export const hqKindLabel = (kind: string): string => (isChatKind(kind) ? KIND_LABELS[kind]! : 'Chat');

export const hqKindIcon = (kind: string): IconName =>
  isChatKind(kind) ? CHAT_COPY[kind].icon : 'chatbubble-ellipses-outline';

export function hqPersonName({ person, deleted }: Pick<HqThread, 'person' | 'deleted'>): string {
  if (deleted || !person) return 'Deleted account';
  return person.name?.trim() || (person.username ? `@${person.username}` : 'No name');
}

export const hqHandle = ({ person }: Pick<HqThread, 'person'>): string | null =>
  person?.username ? `@${person.username}` : null;

export const hqPreview = ({ last }: Pick<HqThread, 'last'>): string =>
  last ? messagePreview(last.author, last.body, Boolean(last.photos)) : '';

export function hqStatus(
  thread: Pick<HqThread, 'deleted' | 'old_feedback' | 'waiting' | 'done_at'>,
): string | null {
  if (thread.deleted) return 'Deleted account';
  if (thread.old_feedback) return 'Old feedback';
  return !thread.waiting && thread.done_at ? 'Done' : null;
}

/** What a message was written with: "v2.3.1 · android 34". */
export const hqDevice = ({ app_version, platform }: Pick<HqMessage, 'app_version' | 'platform'>): string =>
  [app_version && `v${app_version}`, platform?.trim()].filter(Boolean).join(' · ');

export function hqBadge(count: number): string | null {
  if (!Number.isFinite(count) || count <= 0) return null;
  return count > 99 ? '99+' : String(Math.floor(count));
}

/** The most frequent first, and equal ones in the given order. */
export function hqReactionList(
  reactions: Readonly<Record<string, number>>,
  order: readonly string[],
): { emoji: string; n: number }[] {
  return Object.entries(reactions)
    .filter(([, n]) => n > 0)
    .map(([emoji, n]) => ({ emoji, n }))
    .sort((a, b) => b.n - a.n || order.indexOf(a.emoji) - order.indexOf(b.emoji));
}

/** One list of what is held and what came: who waits stands first, then the latest. */
export function mergeThreads(held: readonly HqThread[], incoming: readonly HqThread[]): HqThread[] {
  const threads = new Map([...held, ...incoming].map((thread) => [thread.id, thread]));
  return [...threads.values()].sort(
    (a, b) =>
      Number(b.waiting) - Number(a.waiting) ||
      Date.parse(b.last_message_at) - Date.parse(a.last_message_at) ||
      (a.id < b.id ? -1 : 1),
  );
}
