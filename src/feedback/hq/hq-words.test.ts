/*
 * Pins down the wording and ordering rules of the staff's inbox: names, status, badge, device
 * line, reactions and the merging of pages. The cases favour the edges, such as blank names, equal
 * counts and a thread that arrives twice.
 */
import {
  type HqThread,
  hqBadge,
  hqDevice,
  hqPersonName,
  hqReactionList,
  hqStatus,
  mergeThreads,
} from './hq-words';

/**
 * The name is one space on purpose: it trims to nothing, so the username has to step in.
 */
const person = { id: 'ada', name: ' ', username: 'ada_l', avatar_url: null };

test('a person is called by what is known of them', () => {
  const name = (change: object, deleted = false) =>
    hqPersonName({ person: { ...person, ...change }, deleted });
  expect([
    name({ name: ' Ada ' }),
    name({}),
    name({ username: null }),
    name({ name: 'Ada' }, true),
    hqPersonName({ person: null, deleted: false }),
  ]).toEqual(['Ada', '@ada_l', 'No name', 'Deleted account', 'Deleted account']);
});

test('a thread that waits again is not done, and a deleted account outranks all', () => {
  // It carries a done date from the start, so the null below comes from waiting alone.
  const thread = { deleted: false, old_feedback: false, waiting: false, done_at: '2026-03-05' };
  expect([
    hqStatus(thread),
    hqStatus({ ...thread, waiting: true }),
    hqStatus({ ...thread, waiting: true, deleted: true, old_feedback: true }),
  ]).toEqual(['Done', null, 'Deleted account']);
});

test('counts and devices read short', () => {
  expect([0, Number.NaN, 7, 99, 100].map(hqBadge)).toEqual([null, null, '7', '99', '99+']);
  expect(hqDevice({ app_version: '2.3.1', platform: ' ' })).toBe('v2.3.1');
  expect(hqDevice({ app_version: '2.3.1', platform: 'android 34' })).toBe('v2.3.1 · android 34');
});

test('equal reactions keep the order in which they are offered', () => {
  // Both 🔥 and 🎉 count 1, and 🎉 is offered earlier, so it wins although it comes later in the
  // record. 🙏 with 0 drops out.
  const list = hqReactionList({ '🔥': 1, '👍': 3, '🎉': 1, '🙏': 0 }, ['👍', '🎉', '🙏', '🔥']);
  expect(list.map(({ emoji }) => emoji)).toEqual(['👍', '🎉', '🔥']);
});

test('a next page brings what changed since, each thread once and in its place', () => {
  const thread = (id: string, minute: number, waiting = false) =>
    ({ id, waiting, last_message_at: `2026-03-05T10:0${minute}:00Z` }) as HqThread;
  const merged = mergeThreads(
    [thread('a', 5, true), thread('b', 4), thread('c', 3)],
    [thread('c', 6), thread('e', 1), thread('d', 1)],
  );
  // Here a leads because it waits, although c is newer. The incoming c (minute 6) replaced the
  // held one (minute 3) and so passes b, while d and e tie at minute 1 and fall back to their ids.
  expect(merged.map(({ id }) => id)).toEqual(['a', 'c', 'b', 'd', 'e']);
});
