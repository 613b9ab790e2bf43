import type { InboxNotificationRecord } from '@/core/inbox/notifications';
import {
  dayLabel,
  type SupportMessageRecord,
  type SupportThreadRecord,
  threadEntries,
  threadPreview,
  threadUnread,
  withChats,
} from './chat-words';

const at = (day: number, hour: number, minute = 0) => new Date(2026, 2, day, hour, minute).toISOString();
const now = new Date(2026, 2, 5, 0, 1);

const message = (id: string, created_at: string, more: Partial<SupportMessageRecord> = {}) => ({
  id,
  thread_id: 'thread',
  author: 'user' as const,
  body: id,
  attachment_paths: [],
  created_at,
  ...more,
});

test('days are called by what the calendar says', () => {
  expect(dayLabel(at(5, 0), now)).toBe('Today');
  expect(dayLabel(at(4, 23, 59), now)).toBe('Yesterday');
  expect(dayLabel(at(3, 23, 59), now)).toBe('Tue 3 Mar');
  expect(dayLabel(new Date(2025, 2, 5, 9).toISOString(), now)).toBe('Wed 5 Mar 2025');
});

test('a chat opens with its prompt, and each later day has a stamp of its own', () => {
  const shown = (messages: SupportMessageRecord[]) =>
    threadEntries('help', messages, new Set(['c']), now).map((entry) =>
      entry.type === 'message' ? `${entry.key}${entry.pending ? '…' : ''}` : entry.key,
    );
  expect(shown([])).toEqual(['day-Today', 'prompt']);
  expect(shown([message('c', at(5, 0)), message('a', at(4, 9)), message('b', at(4, 10))])).toEqual([
    'day-Yesterday',
    'prompt',
    'a',
    'b',
    'day-Today-c',
    'c…',
  ]);
});

test.each([
  [null, 'Chat with us'],
  [message(' two\n\n  lines ', ''), 'two lines'],
  [message(' ', '', { attachment_paths: ['p'] }), 'Photo'],
  [message('', '', { author: 'team', attachment_paths: ['p'] }), 'Hovi: Photo'],
])('a list shows the last message on one line', (last, preview) => {
  expect(threadPreview(last)).toBe(preview);
});

test('only what the team wrote since the last look is news', () => {
  const unread = (last_team_at: string | null, seen_at: string | null) =>
    threadUnread({ last_team_at, seen_at });
  expect([
    unread(null, null),
    unread(at(4, 9), null),
    unread(at(4, 9), at(4, 8)),
    unread(at(4, 9), at(4, 9)),
  ]).toEqual([false, true, true, false]);
});

test('in the inbox a chat is one row, unread as long as a notification about it is', () => {
  const notice = (id: string, created_at: string, more: Partial<InboxNotificationRecord> = {}) =>
    ({
      id,
      kind: 'support',
      path: '/chat/one',
      read_at: null,
      created_at,
      ...more,
    }) as InboxNotificationRecord;
  const thread = (id: string, last_message_at: string) =>
    ({ id, kind: 'bug', last_message_at, last: null }) as unknown as SupportThreadRecord & { last: null };
  const rows = withChats(
    [
      notice('newer', at(4, 9)),
      notice('older', at(4, 8)),
      notice('expense', at(4, 7), { kind: 'expenses', path: '/' }),
      notice('read', at(4, 6), { path: '/chat/two', read_at: at(4, 6) }),
      notice('of no thread', at(4, 5), { path: '/chat/three' }),
    ],
    [thread('one', at(4, 9)), thread('two', at(4, 6))],
  );
  expect(rows.map(({ id, kind, path, read_at }) => [id, kind, path, read_at])).toEqual([
    ['newer', 'chat-bug', '/chat/one', null],
    ['expense', 'expenses', '/', null],
    ['two', 'chat-bug', '/chat/two', at(4, 6)],
  ]);
});
