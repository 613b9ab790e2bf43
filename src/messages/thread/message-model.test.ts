/*
 * Checks the pure rules of the message model: what a quote resolves to, who may delete, what
 * counts as unread and which mention is being typed. The two builders below fill in plain
 * defaults, so that a test names just the fields its rule depends on.
 */
import type { GroupMemberRecord } from '@/core/records';
import {
  canDeleteMessage,
  hasUnread,
  type Message,
  mentionQuery,
  messageContext,
  messagesById,
  pendingMessage,
  quoteOf,
} from './message-model';

const member = (user_id: string, fields: object = {}) =>
  ({ user_id, role: 'member', left_at: null, short_name: user_id, ...fields }) as GroupMemberRecord;
/**
 * By default "ana" wrote it. The given id replaces the `pending-` one, without which no message
 * here could be deleted.
 */
const message = (id: string, fields: Partial<Message> = {}): Message => ({
  ...pendingMessage('g', null, null, 'ana', 'hi'),
  id,
  ...fields,
});

test('an answered message that is gone reads as deleted, whichever way the backend says so', () => {
  const loaded = messagesById([message('a')]);
  expect(quoteOf(message('b', { parent_id: 'a' }), loaded)?.original?.id).toBe('a');
  expect(quoteOf(message('b', { parent_id: 'x' }), loaded)).toEqual({ original: null });
  expect(quoteOf(message('b', { parent_deleted: true }), loaded)).toEqual({ original: null });
  expect(quoteOf(message('b'), loaded)).toBeNull();
});

test('messages are deleted by their authors and by admins who are still there', () => {
  // The message is ana's, so ben can delete it only through his role.
  const may = (viewer: string | null, fields?: object) =>
    canDeleteMessage(message('a'), messageContext([member('ana'), member('ben', fields)], viewer));
  expect([may('ana'), may('ben'), may('ben', { role: 'admin' })]).toEqual([true, false, true]);
  expect(may('ben', { role: 'admin', left_at: '2026-01-01' })).toBe(false);
  expect(may(null)).toBe(false);
  // Even the author has to wait until the message has been sent.
  expect(canDeleteMessage(message('pending-1'), messageContext([member('ana')], 'ana'))).toBe(false);
});

test('one’s own messages never count as unread', () => {
  const log = [message('a', { created_at: '2026-01-02' })];
  expect(hasUnread(log, 'ben', null)).toBe(true);
  expect(hasUnread(log, 'ben', '2026-01-02')).toBe(false);
  expect(hasUnread(log, 'ana', null)).toBe(false);
});

test.each([
  ['hi @be', 6, { start: 3, query: 'be' }],
  ['@Ben there', 4, { start: 0, query: 'ben' }],
  ['hi @', 4, null],
  ['mail a@be', 9, null],
])('mention being typed in "%s"', (text, cursor, found) => expect(mentionQuery(text, cursor)).toEqual(found));
