import { allRows } from '@/core/backend/all-rows';
import { supabase } from '@/core/backend/client';
import { twice } from '@/core/backend/twice';
import type { Row } from '@/database';

/** Something that happened to the signed-in user. The backend writes these rows and shows everybody only their own. */
export type InboxNotificationRecord = Pick<
  Row<'notifications'>,
  | 'id'
  | 'house_id'
  // One of the kinds of the notification settings, or "friends", "social", "invite", "announcement", "news", "support".
  | 'kind'
  | 'title'
  | 'body'
  // The screen that it leads to.
  | 'path'
  // Whose doing it was; null for the maker's own messages.
  | 'actor_id'
  | 'created_at'
  | 'read_at'
>;

const COLUMNS = 'id, house_id, kind, title, body, path, actor_id, created_at, read_at';

const notifications = () => supabase.from('notifications');

/**
 * The newest first, and after them what is unread still, since it counts until it can be read. Answers of the support
 * team are among them, each as a row of its own.
 */
export async function fetchNotifications(limit = 100): Promise<InboxNotificationRecord[]> {
  const rows = () => notifications().select(COLUMNS);
  const newestOf = (some: ReturnType<typeof rows>) =>
    some.order('created_at', { ascending: false }).order('id').throwOnError();
  const [newest, unread] = await Promise.all([
    newestOf(rows()).limit(limit),
    allRows<InboxNotificationRecord>((from, to) => newestOf(rows().is('read_at', null)).range(from, to)),
  ]);
  const listed = new Set(newest.data.map(({ id }) => id));
  return [...newest.data, ...unread.filter(({ id }) => !listed.has(id))];
}

export async function fetchUnreadCount(): Promise<number> {
  const { count } = await notifications()
    .select('id', { count: 'exact', head: true })
    .is('read_at', null)
    .throwOnError();
  return count ?? 0;
}

export const isUnread = ({ read_at }: Pick<InboxNotificationRecord, 'read_at'>) => read_at === null;

const nowRead = () => notifications().update({ read_at: new Date().toISOString() }).is('read_at', null);

/** What was read before keeps its time. */
export async function markRead(id: string): Promise<void> {
  await twice(() => nowRead().eq('id', id).throwOnError());
}

/** What leads to a page, once somebody has come there by another way. */
export async function markPageRead(path: string): Promise<void> {
  await twice(() => nowRead().eq('path', path).throwOnError());
}

/** All up to the newest that the reader has before them: what has come since is still to be read. */
export async function markAllRead(newest: string): Promise<void> {
  await twice(() => nowRead().lte('created_at', newest).throwOnError());
}
