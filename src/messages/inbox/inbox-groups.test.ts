/*
 * Checks the grouping, paging and summary of the inbox on plain values, without rendering
 * anything.
 */
import { availableGroups, filterInbox, inboxSummary, visibleInbox } from './inbox-groups';

/**
 * 'friends' and 'chat-bug' have no group. 'toString' is a name that plain objects inherit, and it
 * must not count as a known kind either.
 */
const rows = ['expenses', 'friends', 'meal', 'reminders', 'chat-bug', 'toString'].map((kind) => ({ kind }));

test('rows are grouped under the chips that have any, in the order of the chips', () => {
  expect(availableGroups(rows).map(({ key }) => key)).toEqual(['money', 'house']);
  expect(filterInbox(rows, 'money').map(({ kind }) => kind)).toEqual(['expenses', 'reminders']);
  expect(filterInbox(rows, null)).toHaveLength(6);
});

test('the list grows by pages', () => {
  const many = Array.from({ length: 23 }, (_, index) => index);
  // 23 rows less a first page of 10 leave 13.
  expect(visibleInbox(many)).toMatchObject({ remaining: 13 });
  expect(visibleInbox(many, 30)).toEqual({ visible: many, remaining: 0 });
});

test.each([
  [0, 'You are up to date.'],
  [1, 'One thing you have not seen.'],
  [3, '3 things you have not seen.'],
  [100, '99+ things you have not seen.'],
])('%i unread', (count, words) => expect(inboxSummary(count)).toBe(words));
