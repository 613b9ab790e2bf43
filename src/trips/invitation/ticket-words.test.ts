/*
 * Checks the invitation's wording: who is on the trip, its dates in long and short form, and its
 * shortened name. Most cases are tables of input and expected text.
 */
import type { TripTicket } from './ticket';
import * as words from './ticket-words';

/**
 * The name doubles as the id, so names within one ticket have to differ. The count follows the
 * names unless a case sets it apart.
 */
const ticket = (names: string[], memberCount = names.length, more: Partial<TripTicket> = {}): TripTicket => ({
  id: 'trip',
  name: 'Bali trip',
  cover: null,
  start: null,
  end: null,
  memberCount,
  people: names.map((name) => ({ id: name, name, avatarUrl: null })),
  organiser: null,
  ...more,
});

// The count includes the people named, so Ana with a count of 2 leaves 1 other. A blank name still
// counts as somebody.
test.each([
  [['Ana'], 1, 'Ana is in', 'You and Ana'],
  [['Ana'], 2, 'Ana and 1 other are in', 'You, Ana and 1 other'],
  [['Ana Li', 'Ben', 'Cal'], 3, 'Ana, Ben and Cal are in', 'You, Ana, Ben and Cal'],
  [['Ana', 'Ben', 'Cal', 'Dee'], 4, 'Ana, Ben and 2 others are in', 'You, Ana, Ben and 2 others'],
  [[' '], 1, 'Someone is in', 'You and Someone'],
  [[], 3, '3 people are in', 'You and 3 others'],
  [[], 0, '0 people are in', 'You'],
])('%j of %i', (names, count, who, withYou) => {
  expect(words.whoIsIn(ticket(names, count))).toBe(who);
  expect(words.youAndThem(ticket(names, count))).toBe(withYou);
});

// Without a start there is nothing to say, even if the end is known.
test.each([
  ['2025-03-01', '2025-03-03', 'Sat 1 – Mon 3 Mar', '1–3 Mar'],
  ['2025-02-28', '2025-03-03', 'Fri 28 Feb – Mon 3 Mar', '28 Feb – 3 Mar'],
  ['2025-03-01', null, 'From Sat 1 Mar', 'From 1 Mar'],
  ['2025-03-01', '2025-03-01', 'Sat 1 Mar', '1 Mar'],
  [null, '2025-03-03', null, null],
])('from %s until %s', (start, end, dates, span) => {
  expect([words.ticketDates(start, end), words.spanDates(start, end)]).toEqual([dates, span]);
});

test('the invitation calls the trip by what is telling in its name', () => {
  // "Snow trip" loses its last word, and what is left is itself a trip word, hence null. The last
  // name is 28 characters long, over the limit of 22.
  const names = [
    'Bali trip',
    'Byron Bay road trip',
    'Snow trip',
    'Beach',
    ' ',
    'A name that goes on for ever',
  ];
  expect(names.map(words.tripShortName)).toEqual(['Bali', 'Byron Bay', null, null, null, null]);
  expect(words.cardLine(ticket(['Ana'], 1, { start: '2025-03-01', end: '2025-03-03' }))).toBe(
    '1–3 Mar · with Ana',
  );
  expect(words.profileSub(ticket(['Ana', 'Ben']))).toBe('Ana and Ben see your photo, name and username.');
});
