/*
 * Provides the sample receipt, the bill split by nights and the period of expenses for the
 * stories, with the sums drawn from them. Prices, owners and dates are constants; shares, totals
 * and payments are worked out on each call. The period's expenses are first turned into stored
 * records, and the total, the ranking and the payments all start from those, so they agree with
 * each other. Amounts are whole cents, and weights must stand in the order of the household's
 * people.
 */
import type { ExpenseRecord } from '@/core/records';
import { spendBreakdown } from '@/money/balances';
import { receiptSplit } from '@/money/receipt-shares';
import { equalSplit, spreadSplit } from '@/money/split';
import type { FaceKey } from '../story-kit';
import { byPerson, idOf, PEOPLE, paymentsFor, personKey, type Shares, storedExpense } from './people';

// The household of the welcome stories. What it owes and saves is never written down here: the app's own money
// rules work it out, so the stories show what the app would.

const IDS = PEOPLE.map(({ id }) => id);
const idsOf = (people: readonly FaceKey[]) => people.map(idOf);

export const WELCOME_OWED_CENTS = 1420;

export const RECEIPT_SHOP = 'Coles';
export const RECEIPT_WHEN = '21 Sep, 9:59 pm';
/**
 * Written by hand, as on the paper; a change to the receipt's lines has to keep their sum at this
 * figure.
 */
export const RECEIPT_PRINTED_TOTAL = 7431;

/** A line without an owner is everybody's. */
export const RECEIPT: readonly { name: string; cents: number; owner?: FaceKey }[] = [
  { name: 'Recycled Paper Bag', cents: 25 },
  { name: 'Coke No Sugar 1.25L', cents: 450, owner: 'you' },
  { name: 'Lilydale Chicken Thigh', cents: 2316 },
  { name: 'Chicken Breast Mince 500g ×2', cents: 1300 },
  { name: 'Sweet Corn 3 pack', cents: 450 },
  { name: 'Sweet Gold Potatoes', cents: 199 },
  { name: 'Packham Pears', cents: 214 },
  { name: 'Gourmet Tomatoes', cents: 366 },
  { name: 'Lebanese Cucumbers', cents: 201 },
  { name: 'Limes ×2', cents: 360 },
  { name: 'Mingle Seasoning 30g', cents: 260 },
  { name: 'Leggos Tomato Paste 140g', cents: 320 },
  { name: 'Coles 97% FF Mayo 525g', cents: 390, owner: 'tavi' },
  { name: 'Helgas Hi Fibre 680g', cents: 580, owner: 'kelu' },
];

export const PERSONAL_LINES = RECEIPT.filter(({ owner }) => owner);
/**
 * Looked up by exact name, and the assertion hides a miss: renaming one of these lines on the
 * receipt would put undefined in the list.
 */
export const SHARED_SHOWN = ['Lilydale Chicken Thigh', 'Sweet Corn 3 pack'].map(
  (shown) => RECEIPT.find(({ name }) => name === shown)!,
);
/**
 * Lines that remain behind the shown ones: 14 − 3 personal − 2 shown = 9. This holds as long as
 * the shown lines have no owner.
 */
export const SHARED_MORE = RECEIPT.length - PERSONAL_LINES.length - SHARED_SHOWN.length;

export const DAYS_BILL_CENTS = 24200;
export const DAYS_BILL_DAYS = 92;
export const DAYS_LUNDA_AWAY = 32;
/**
 * The first in this order takes the first odd cent. Rounded down, the shares are three times 6626
 * and 4321, together 24199, so the missing cent goes to lunda, who pays 4322.
 */
const DAYS_ROUNDING: FaceKey[] = ['lunda', 'you', 'tavi', 'kelu'];

/**
 * Lunda was home for 92 − 32 = 60 nights, everybody else for all 92.
 */
export const nightsHome = (key: FaceKey) =>
  key === 'lunda' ? DAYS_BILL_DAYS - DAYS_LUNDA_AWAY : DAYS_BILL_DAYS;

/**
 * The day is given twice, as text to show and as an ISO date; change both together.
 */
type PeriodExpense = {
  id: string;
  title: string;
  category: string;
  by: FaceKey;
  cents: number;
  day: string;
  date: string;
  /** Split by the receipt's lines. */
  byItem: boolean;
  /** Who takes the odd cents, in place of the household's order. */
  rounding?: FaceKey[];
};

/**
 * The extras are spread last, so they can replace the default of not splitting by item.
 */
const bought = (
  id: string,
  title: string,
  category: string,
  by: FaceKey,
  cents: number,
  day: string,
  date: string,
  more: Partial<PeriodExpense> = {},
): PeriodExpense => ({ id, title, category, by, cents, day, date, byItem: false, ...more });

/**
 * The first entry is the receipt from above: it is split by those lines, so its 7431 must stay
 * equal to their sum. For e10, 2675 over four leaves 3 odd cents, which its own order gives to
 * tavi, kelu and lunda: they pay 669 each and you 668.
 */
export const PERIOD: readonly PeriodExpense[] = [
  bought('e1', 'Coles', 'Groceries', 'you', 7431, '21 Sep', '2026-09-21', { byItem: true }),
  bought('e2', 'Woolworths', 'Groceries', 'tavi', 8640, '24 Sep', '2026-09-24'),
  bought('e3', 'Electricity · Origin', 'Bills', 'kelu', 21260, '26 Sep', '2026-09-26'),
  bought('e4', 'Internet · Aussie Broadband', 'Bills', 'you', 8900, '28 Sep', '2026-09-28'),
  bought('e5', 'Gas · AGL', 'Bills', 'lunda', 6420, '30 Sep', '2026-09-30'),
  bought('e6', 'ALDI', 'Groceries', 'lunda', 5280, '1 Oct', '2026-10-01'),
  bought('e7', 'Patel Brothers', 'Groceries', 'tavi', 6345, '3 Oct', '2026-10-03'),
  bought('e8', 'Momo night', 'Eating out', 'kelu', 4800, '4 Oct', '2026-10-04'),
  bought('e9', 'Bunnings', 'Household', 'you', 3790, '5 Oct', '2026-10-05'),
  bought('e10', 'Toilet paper and dish liquid', 'Household', 'lunda', 2675, '7 Oct', '2026-10-07', {
    rounding: ['tavi', 'kelu', 'lunda', 'you'],
  }),
  bought('e11', 'Woolworths', 'Groceries', 'kelu', 4120, '9 Oct', '2026-10-09'),
  bought('e12', 'Uber Eats', 'Eating out', 'you', 5600, '10 Oct', '2026-10-10'),
];

/**
 * These three texts are not derived from the period, so a new first day has to be carried over to
 * each of them.
 */
export const PERIOD_SINCE = '21 Sep';
export const PERIOD_SPAN = '21 Sep – 11 Oct';
export const PERIOD_STAMP = '21 SEP – 11 OCT';
export const PERIOD_SHOWN = ['e12', 'e3', 'e1'].map((shown) => PERIOD.find(({ id }) => id === shown)!);

/**
 * A line with an owner is charged to that person alone, the rest is shared by all. Of 7431, the
 * personal lines take 1420 and leave 6011, or 1502 each with 3 cents over; you then come to 450 +
 * 1503 = 1953.
 */
const splitByItem = (total: number, payer: string) =>
  receiptSplit(
    total,
    RECEIPT.map(({ cents, owner }) => ({
      priceCents: cents,
      isPersonal: owner !== undefined,
      personalUserIds: owner ? [idOf(owner)] : [],
      ownerUnits: null,
      quantity: null,
    })),
    IDS,
    payer,
  );

/**
 * Equal weights make spreadSplit an even split that still lets the caller choose who takes the odd
 * cents.
 */
const EVENLY = IDS.map(() => 1);

export const receiptTotal = () => RECEIPT.reduce((total, { cents }) => total + cents, 0);
export const receiptEqualShares = () => byPerson(equalSplit(receiptTotal(), IDS));
export const receiptItemShares = () => byPerson(splitByItem(receiptTotal(), idOf('you')));

/** A bill by the nights that everybody was home, and what that saves the one who was away. */
export function daysHomeSplit(): { shares: Shares; equal: Shares; lundaSaves: number } {
  // The nights serve as weights: 92 + 92 + 92 + 60 = 336, so lunda carries 60/336 of the bill.
  // They are read from the same list as the ids, which keeps each weight with its person.
  const nights = PEOPLE.map(({ key }) => nightsHome(key));
  const split = (weights: number[]) =>
    byPerson(spreadSplit(DAYS_BILL_CENTS, IDS, weights, idsOf(DAYS_ROUNDING)));
  const [shares, equal] = [split(nights), split(EVENLY)];
  return { shares, equal, lundaSaves: equal.lunda - shares.lunda };
}

/** The period as the app would have stored it. */
export const periodExpenses = (): ExpenseRecord[] =>
  PERIOD.map((expense) => {
    const { by, cents, byItem, rounding } = expense;
    // By item needs the payer as well; the other expenses are split evenly, with the odd cents in
    // the household's order unless the entry brings its own.
    const shares = byItem
      ? splitByItem(cents, idOf(by))
      : spreadSplit(cents, IDS, EVENLY, rounding ? idsOf(rounding) : IDS);
    return storedExpense(expense, 'sample', 'equal', shares);
  });

export const periodTotal = () => spendBreakdown(periodExpenses()).totalCents;

/** What everybody paid, largest first, also as a part of the largest in percent. */
export function chippedIn(): { key: FaceKey; cents: number; pct: number }[] {
  const { people } = spendBreakdown(periodExpenses());
  // At least 1, so a period in which nobody paid anything gives 0 percent instead of dividing by
  // zero.
  const top = Math.max(1, ...people.map(({ paidCents }) => paidCents));
  // Nothing is sorted here: the order is the one that spendBreakdown returns. Each percentage is
  // rounded by itself, so tavi's 14985 of 30180, or 49.65, becomes 50.
  return people.map(({ userId, paidCents }) => ({
    key: personKey(userId),
    cents: paidCents,
    pct: Math.round((paidCents / top) * 100),
  }));
}

export const periodTransfers = () => paymentsFor(periodExpenses());

/**
 * Takes the first payment that goes to you, and is undefined if there is none.
 */
export const slipToYou = () => periodTransfers().find(({ to }) => to === 'you');
