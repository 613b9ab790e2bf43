/*
 * Checks the alert rules against a fixed moment that is passed in as `now`, so the results don't
 * depend on the day of the run. Small builders make an alert, its views and its reactions, and
 * each test sets just the fields it is about.
 */
import {
  alertEndsLabel,
  alertExpiryFromDate,
  alertPostedLabel,
  alertSeenCount,
  type HouseAlertRecord,
  isAlertExpired,
  isAlertUnread,
  reactionCounts,
} from './alert-rules';

/**
 * Without a zone the text is read as local time, which the day and clock labels below also use.
 */
const now = new Date('2026-03-10T15:00:00');
const ago = (minutes: number) => new Date(now.getTime() - minutes * 60_000).toISOString();
const alert = (fields: Partial<HouseAlertRecord> = {}): HouseAlertRecord => ({
  id: 'a',
  house_id: 'h',
  sender: 'ana',
  body: 'Water is off',
  expires_at: null,
  created_at: ago(5),
  ...fields,
});
const seenBy = (...ids: string[]) => ids.map((user_id) => ({ user_id, seen_at: '' }));
/**
 * Each reaction gets its own user id, taken from its place in the list.
 */
const reacted = (...emoji: string[]) => emoji.map((one, index) => ({ user_id: `${index}`, emoji: one }));

test('an alert has ended at the very instant of its end', () => {
  const expires_at = now.toISOString();
  expect(isAlertExpired({ expires_at }, now.getTime())).toBe(true);
  expect(isAlertExpired({ expires_at }, now.getTime() - 1)).toBe(false);
  expect(isAlertExpired({ expires_at: null }, now.getTime())).toBe(false);
});

// Ana sent it, so Ben and Cy make a total of 2, and Ana's own view is left out of the 1.
test('the sender neither counts as unread nor among those who have seen it', () => {
  const seen = alert({ views: seenBy('ana', 'ben') });
  expect(isAlertUnread(alert(), 'ana')).toBe(false);
  expect(isAlertUnread(seen, 'cy')).toBe(true);
  expect(alertSeenCount(seen, ['ana', 'ben', 'cy'])).toEqual({ seen: 1, total: 2 });
});

// Level counts keep the order in which the emoji first appeared, because the sort is stable.
test('the most frequent reaction comes first, the older one when they are level', () => {
  const counts = (...emoji: string[]) =>
    reactionCounts(alert({ reactions: reacted(...emoji) })).map(({ emoji: one }) => one);
  expect(counts('👍', '❤️', '👍')).toEqual(['👍', '❤️']);
  expect(counts('❤️', '👍')).toEqual(['❤️', '👍']);
});

// Each day runs to its last millisecond, so 10 March is still ahead at 15:00.
test.each([
  ['2026-03-10', 'Ends today'],
  ['2026-03-11', 'Ends tomorrow'],
  ['2026-03-13', 'Ends in 3 days'],
  ['2026-03-08', 'Ended 8 Mar'],
])('an alert up to %s: %s', (day, words) => {
  expect(alertEndsLabel(alertExpiryFromDate(day), now)).toBe(words);
});

// Half a minute rounds down to 0, which gives "a moment ago"; from 60 minutes on, clock and day
// take over.
test.each([
  [0.5, 'a moment ago'],
  [1, '1 minute ago'],
  [59, '59 minutes ago'],
  [120, 'at 1:00 pm today'],
  [24 * 60, 'at 3:00 pm yesterday'],
  [5 * 24 * 60, 'on Thu 5 Mar'],
])('posted %d minutes ago: %s', (minutes, words) => expect(alertPostedLabel(ago(minutes), now)).toBe(words));
