/*
 * Turns a trip ticket into the sentences and labels of the invitation. The lines about people all
 * go through `nameList`, which weighs the known names against the member count, since a ticket may
 * know fewer names than members. The lines about dates go through `span`, which the long and the
 * short form call with their own wording. Missing data shortens a text or makes it null.
 */
import { WEEKDAY_SHORT, weekdayOf } from '@/money/dates';
import { SHORT_MONTHS } from '@/money/month-names';
import { shortNames } from '@/money/person-labels';
import { namesLine } from '@/money/split-words';
import type { TripTicket } from './ticket';

type Ticket = Pick<TripTicket, 'people' | 'memberCount'>;

/**
 * A person whose short name comes out empty keeps a place in the list.
 */
const namesOf = ({ people }: Ticket) => [...shortNames(people).values()].map((name) => name || 'Someone');
/**
 * The larger of the two, so that a count that is too low never hides people who are listed.
 */
const totalOf = ({ people, memberCount }: Ticket) => Math.max(memberCount, people.length);

/** "Ana, Ben and 2 others": as many names as fit, and how many more there are. */
function nameList(names: readonly string[], total = names.length, max = 3): string {
  const all = Math.max(total, names.length);
  // When not all fit, one place is given up for the "others": four people at a limit of 3 read
  // "Ana, Ben and 2 others". Exactly three are all named.
  const shown = names.slice(0, all > max ? max - 1 : max);
  const rest = all - shown.length;
  // Without any names this is skipped, and the empty result lets the callers fall back on a
  // wording of their own.
  if (rest > 0 && shown.length) return `${shown.join(', ')} and ${rest === 1 ? '1 other' : `${rest} others`}`;
  return namesLine(shown);
}

export function whoIsIn(ticket: Ticket): string {
  const total = totalOf(ticket);
  const verb = total === 1 ? 'is' : 'are';
  const names = nameList(namesOf(ticket), total);
  return `${names || (total === 1 ? '1 person' : `${total} people`)} ${verb} in`;
}

export function profileSub(ticket: Ticket): string {
  const total = totalOf(ticket);
  const who = nameList(namesOf(ticket), total) || 'Everyone on the trip';
  // "Everyone on the trip" takes a singular verb too, whatever the total.
  const one = total === 1 || !ticket.people.length;
  return `${who} ${one ? 'sees' : 'see'} your photo, name and username.`;
}

export function cardLine(ticket: TripTicket): string {
  const total = totalOf(ticket);
  const names = nameList(namesOf(ticket), total);
  // With no names and a total of 0 this is 0, which `filter(Boolean)` drops along with missing
  // dates.
  const people = names
    ? `with ${names}`
    : total && (total === 1 ? '1 person going' : `${total} people going`);
  return [spanDates(ticket.start, ticket.end), people].filter(Boolean).join(' · ');
}

/**
 * "You" takes a place of its own, so both total and limit go up by one, and as many others are
 * named as in `whoIsIn`.
 */
export const youAndThem = (ticket: Ticket) => nameList(['You', ...namesOf(ticket)], 1 + totalOf(ticket), 4);

export const spentBefore = ({ organiser }: Pick<TripTicket, 'organiser'>) =>
  `Spent before you joined? ${organiser ?? 'The organiser'} can add you to those.`;

export const inviteEyebrow = ({ organiser }: Pick<TripTicket, 'organiser'>) =>
  organiser ? `${organiser.toUpperCase()} INVITED YOU` : 'YOU’RE INVITED';

/**
 * "Byron Bay road trip" gives "Come on the Byron Bay trip.", while "Snow trip" has no short name
 * and gets the plain heading.
 */
export function inviteHeading(name: string): string {
  const short = tripShortName(name);
  return short ? `Come on the ${short} trip.` : 'Come on the trip.';
}

const TRIP_WORDS = new Set('trip snow ski road weekend getaway holiday holidays camping beach'.split(' '));
const isTripWord = (word: string) => TRIP_WORDS.has(word.toLowerCase());
const SHORT_NAME_MAX = 22;

/** The name without the words that say that it is a trip; null when nothing telling is left, or too much. */
export function tripShortName(name: string): string | null {
  const words = name.trim().split(/\s+/).filter(Boolean);
  // Takes trip words off the end only and keeps at least one word, so the check below has to turn
  // down a lone "Beach".
  while (words.length > 1 && isTripWord(words.at(-1)!)) words.pop();
  const short = words.join(' ');
  return short && !isTripWord(short) && short.length <= SHORT_NAME_MAX ? short : null;
}

type Day = { date: number; month: string; weekday: string; monthKey: string };

/**
 * Reads the leading date and ignores whatever follows it, such as a time. Null, or text that
 * doesn't begin with a date, gives null.
 */
function readDay(text: string | null): Day | null {
  const [, year, month, date] = /^(\d{4})-(\d{2})-(\d{2})/.exec(text ?? '') ?? [];
  if (!year || !month || !date) return null;
  return {
    date: Number(date),
    month: SHORT_MONTHS[Number(month) - 1] ?? '',
    weekday: WEEKDAY_SHORT[weekdayOf(`${year}-${month}-${date}`)] ?? '',
    monthKey: `${year}-${month}`,
  };
}

type Wording = {
  /** A day without its month. */
  bare: (day: Day) => string;
  /** Between two days of one month. */
  dash: string;
};

/**
 * The order of the checks matters: an open end and a single day are settled before two days are
 * joined.
 */
function span(start: string | null, end: string | null, { bare, dash }: Wording): string | null {
  const from = readDay(start);
  if (!from) return null;
  const full = (day: Day) => `${bare(day)} ${day.month}`;
  const to = readDay(end);
  if (!to) return `From ${full(from)}`;
  if (start === end) return full(from);
  // `monthKey` includes the year, so March of two different years isn't drawn together as one
  // month.
  return from.monthKey === to.monthKey ? `${bare(from)}${dash}${full(to)}` : `${full(from)} – ${full(to)}`;
}

/** "Sat 1 – Mon 3 Mar" */
export const ticketDates = (start: string | null, end: string | null) =>
  span(start, end, { bare: ({ weekday, date }) => `${weekday} ${date}`, dash: ' – ' });

/** "1–3 Mar" */
export const spanDates = (start: string | null, end: string | null) =>
  span(start, end, { bare: ({ date }) => `${date}`, dash: '–' });
