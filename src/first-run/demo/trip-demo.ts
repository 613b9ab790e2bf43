/*
 * Holds one fixed trip and works out from it all the money that the samples show. The expenses are
 * the single source: each is split among its sharers, and the splits feed the single shares, the
 * totals per person and the stored records. The trip total and the payments are then computed from
 * those records by the money rules. Nothing here changes after loading, so each call gives the
 * same figures.
 */
import type { ExpenseRecord } from '@/core/records';
import { spendBreakdown } from '@/money/balances';
import { inclusiveDays } from '@/money/days-away';
import { equalSplit } from '@/money/split';
import type { FaceKey } from '../story-kit';
import { byPerson, idOf, PEOPLE, paymentsFor, type Shares, storedExpense } from './people';

// The snow trip on which trips are explained. Trips use it too, for the samples of their notifications: it may import
// nothing but money rules and the people.

const TRIP_SHORT_NAME = 'Jindabyne';
export const TRIP_NAME = `${TRIP_SHORT_NAME} snow trip`;
export const TRIP_CARD_NAME = `${TRIP_SHORT_NAME} Trip`;
export const TRIP_CURRENCY = 'AUD';
const TRIP_START = '2026-11-13';
const TRIP_END = '2026-11-16';
const TRIP_TODAY = '2026-11-14';
export const TRIP_DAYS = inclusiveDays(TRIP_START, TRIP_END);
export const TRIP_DAY = inclusiveDays(TRIP_START, TRIP_TODAY);
/**
 * These labels, like each `sub` below, are written out by hand: whoever moves the dates above must
 * change them too.
 */
export const TRIP_SPAN = '13–16 Nov';
export const TRIP_PILL = '13 – 16 Nov';
export const TRIP_ENDED_ON = '16 NOV 2026';

const EVERYONE = PEOPLE.map(({ key }) => key);

type TripExpense = {
  key: 'woolworths' | 'thredbo' | 'caltex' | 'airbnb';
  title: string;
  short: string;
  by: FaceKey;
  cents: number;
  date: string;
  /** Its day and a detail, parted by " · ". */
  sub: string;
  category: string;
  /** Who shares it. */
  between: readonly FaceKey[];
};

export const EXPENSES: readonly TripExpense[] = [
  {
    key: 'woolworths',
    title: 'Woolworths Jindabyne',
    short: 'Woolworths',
    by: 'tavi',
    cents: 11860,
    date: TRIP_TODAY,
    sub: 'Sat 14 Nov · Food & drink',
    category: 'food',
    between: EVERYONE,
  },
  {
    key: 'thredbo',
    title: 'Thredbo bar',
    short: 'Thredbo bar',
    by: 'you',
    cents: 9600,
    date: TRIP_START,
    sub: 'Fri 13 Nov · 3 of 4 people',
    category: 'food',
    between: ['you', 'tavi', 'lunda'],
  },
  {
    key: 'caltex',
    title: 'Caltex Goulburn',
    short: 'Caltex',
    by: 'lunda',
    cents: 9240,
    date: TRIP_START,
    sub: 'Fri 13 Nov · Fuel',
    category: 'fuel',
    between: EVERYONE,
  },
  {
    key: 'airbnb',
    title: 'Airbnb Jindabyne',
    short: 'Airbnb',
    by: 'kelu',
    cents: 64000,
    date: TRIP_START,
    sub: 'Fri 13 Nov · Accommodation',
    category: 'accommodation',
    between: EVERYONE,
  },
];

type ExpenseKey = TripExpense['key'];

/**
 * The `!` holds as long as each key of the union has its entry in EXPENSES.
 */
export const expenseOf = (key: ExpenseKey): TripExpense => EXPENSES.find((expense) => expense.key === key)!;

/** What others added. */
export const ADDED_CHIPS = (['woolworths', 'caltex', 'airbnb'] as const).map(expenseOf);

/**
 * The split works on ids and the result is keyed by person again. Whoever isn't among `people`
 * gets 0: 9600 among you, Tavi and Lunda gives 3200 each and 0 for Kelu.
 */
const sharesAmong = (cents: number, people: readonly FaceKey[]) =>
  byPerson(equalSplit(cents, people.map(idOf)));

/** What each person pays of an expense, in cents. */
function sharesOf(key: ExpenseKey): Shares {
  const { cents, between } = expenseOf(key);
  return sharesAmong(cents, between);
}
const shareOf = (key: ExpenseKey, person: FaceKey = 'you') => sharesOf(key)[person];

/**
 * Both are worked out while the module loads, so EXPENSES and the helpers must stand above them.
 * They come to 11860 / 4 = 2965 and 9240 / 4 = 2310.
 */
export const WOOLWORTHS_SHARE_CENTS = shareOf('woolworths');
export const CALTEX_SHARE_CENTS = shareOf('caltex');

/** The evening at the bar as if nobody had stayed in. */
export const thredboAllIn = () => sharesAmong(expenseOf('thredbo').cents, EVERYONE);
export const thredboWhoWent = () => sharesOf('thredbo');

/**
 * Adds up each person's shares in cents. Yours are 2965 + 3200 + 2310 + 16000 = 24475; Kelu's lack
 * the 3200 of the bar and come to 21275.
 */
export function tripShares(): Shares {
  const shares = EXPENSES.map(({ key }) => sharesOf(key));
  return Object.fromEntries(
    EVERYONE.map((person) => [person, shares.reduce((sum, share) => sum + share[person], 0)]),
  ) as Shares;
}

/** The trip's expenses as the app would have stored them. */
export const tripExpenses = (): ExpenseRecord[] =>
  EXPENSES.map((expense) => {
    const { key, between } = expense;
    // Split rows are made just for those in `between`, so Kelu has no row for the bar, not one
    // with 0. Fewer sharers than people also turns the mode to "selected".
    const shares = sharesOf(key);
    return storedExpense(
      { ...expense, id: key },
      'sample-trip',
      between.length < PEOPLE.length ? 'selected' : 'equal',
      between.map((person) => [idOf(person), shares[person]]),
    );
  });

export const tripTotal = () => spendBreakdown(tripExpenses()).totalCents;

export const tripTransfers = () => paymentsFor(tripExpenses());
