import type { ExpenseRecord } from '@/core/records';
import { computeBalances, spendBreakdown } from '@/money/balances';
import { inclusiveDays } from '@/money/days-away';
import { equalSplit } from '@/money/split';
import { minTransfers } from '@/money/transfers';
import type { FaceKey } from '../story-kit';
import { PEOPLE, personKey, personName } from './demo-household';

// The snow trip on which trips are explained. Trips use it too, for the samples of their notifications: it may import
// nothing but money rules and the people.

export { PEOPLE, personName };

const TRIP_SHORT_NAME = 'Jindabyne';
export const TRIP_NAME = `${TRIP_SHORT_NAME} snow trip`;
export const TRIP_CARD_NAME = `${TRIP_SHORT_NAME} Trip`;
export const TRIP_CURRENCY = 'AUD';
const TRIP_START = '2026-11-13';
const TRIP_END = '2026-11-16';
const TRIP_TODAY = '2026-11-14';
export const TRIP_DAYS = inclusiveDays(TRIP_START, TRIP_END);
export const TRIP_DAY = inclusiveDays(TRIP_START, TRIP_TODAY);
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

export const expenseOf = (key: ExpenseKey): TripExpense => EXPENSES.find((expense) => expense.key === key)!;

/** What others added. */
export const ADDED_CHIPS = (['woolworths', 'caltex', 'airbnb'] as const).map(expenseOf);

type Shares = Record<FaceKey, number>;

const idOf = (person: FaceKey) => PEOPLE.find(({ key }) => key === person)!.id;

function sharesAmong(cents: number, people: readonly FaceKey[]): Shares {
  const shares = equalSplit(cents, people.map(idOf));
  return Object.fromEntries(PEOPLE.map(({ key, id }) => [key, shares.get(id) ?? 0])) as Shares;
}

/** What each person pays of an expense, in cents. */
function sharesOf(key: ExpenseKey): Shares {
  const { cents, between } = expenseOf(key);
  return sharesAmong(cents, between);
}
const shareOf = (key: ExpenseKey, person: FaceKey = 'you') => sharesOf(key)[person];

export const WOOLWORTHS_SHARE_CENTS = shareOf('woolworths');
export const CALTEX_SHARE_CENTS = shareOf('caltex');

/** The evening at the bar as if nobody had stayed in. */
export const thredboAllIn = () => sharesAmong(expenseOf('thredbo').cents, EVERYONE);
export const thredboWhoWent = () => sharesOf('thredbo');

export function tripShares(): Shares {
  const shares = EXPENSES.map(({ key }) => sharesOf(key));
  return Object.fromEntries(
    EVERYONE.map((person) => [person, shares.reduce((sum, share) => sum + share[person], 0)]),
  ) as Shares;
}

/** The trip's expenses as the app would have stored them. */
export const tripExpenses = (): ExpenseRecord[] =>
  EXPENSES.map(({ key, title, by, cents, date, category, between }) => {
    const payer = idOf(by);
    const shares = sharesOf(key);
    return {
      id: key,
      house_id: 'sample-trip',
      paid_by: payer,
      description: title,
      amount: cents / 100,
      expense_date: date,
      split_mode: between.length < PEOPLE.length ? 'selected' : 'equal',
      settlement_id: null,
      receipt_path: null,
      category,
      created_by: payer,
      created_at: `${date}T12:00:00Z`,
      expense_splits: between.map((person) => ({
        expense_id: key,
        user_id: idOf(person),
        amount: shares[person] / 100,
      })),
    };
  });

export const tripTotal = () => spendBreakdown(tripExpenses()).totalCents;

/** The fewest payments that settle the trip, the largest debt first. */
export const tripTransfers = (): { from: FaceKey; to: FaceKey; cents: number }[] =>
  minTransfers(computeBalances(tripExpenses())).map(({ from, to, amountCents }) => ({
    from: personKey(from),
    to: personKey(to),
    cents: amountCents,
  }));
