import type { FaceKey } from '@/welcome/story-kit';
import {
  chippedIn,
  DAYS_BILL_CENTS,
  daysHomeSplit,
  nightsHome,
  PEOPLE,
  PERIOD,
  PERIOD_SPAN,
  periodTotal,
  periodTransfers,
  personName,
  RECEIPT,
  RECEIPT_SHOP,
  RECEIPT_WHEN,
  receiptItemShares,
  receiptTotal,
} from '../demo-household';

export type SceneRow = { key: string; face?: FaceKey; text: string; cents: number };

export type ValueScene = {
  key: string;
  /** How long it stays when nobody touches it. */
  ms: number;
  title: string;
  body: string;
  button: string;
  /** What a screen reader says of the picture. */
  picture: string;
  heading: string;
  note: string;
  total: number;
  rows: readonly SceneRow[];
};

const people = (cents: (key: FaceKey) => number, note: (key: FaceKey) => string = () => ''): SceneRow[] =>
  PEOPLE.map(({ key, name }) => ({ key, face: key, text: name + note(key), cents: cents(key) }));

const itemShares = receiptItemShares();
const daysShares = daysHomeSplit().shares;

export const VALUE_SCENES: readonly ValueScene[] = [
  {
    key: 'snap',
    ms: 7200,
    title: 'Snap the receipt.',
    body: 'Hovi reads the shop, the total, the date and every line on it. No typing.',
    button: 'Next',
    picture: 'A Coles receipt being read: shop Coles, total $74.31, 21 September 9:59 pm, 14 items.',
    heading: RECEIPT_SHOP,
    note: `${RECEIPT_WHEN} · ${RECEIPT.length} items`,
    total: receiptTotal(),
    rows: RECEIPT.slice(0, 4).map(({ name, cents }) => ({ key: name, text: name, cents })),
  },
  {
    key: 'personal',
    ms: 7400,
    title: "Tap what's personal.",
    body: 'Pick and choose which items are personal, which is to be shared.',
    button: 'Cool! What else?',
    picture:
      "The Coke is yours, the mayo Tavi's, the bread Kelu's; the rest is shared. You pay $19.53, Tavi $18.93, Kelu $20.83, Lunda $15.02.",
    heading: RECEIPT_SHOP,
    note: RECEIPT_WHEN,
    total: receiptTotal(),
    rows: people((key) => itemShares[key]),
  },
  {
    key: 'days',
    ms: 7000,
    title: 'Away? pay less.',
    body: "If someone is away, they don't pay for the bill during that time. Fair, right?",
    button: 'Nice. And?',
    picture:
      'A $242 electricity and gas bill split by days at home. Lunda was away 32 of 92 days and pays $43.22, not $60.50.',
    heading: 'Electricity and gas',
    note: 'Split by days at home',
    total: DAYS_BILL_CENTS,
    rows: people(
      (key) => daysShares[key],
      (key) => ` · ${nightsHome(key)} days`,
    ),
  },
  {
    key: 'period',
    ms: 5600,
    title: 'Everyone logs. Hovi keeps count.',
    body: 'Bills, groceries and takeaway from the whole house, in one list.',
    button: 'Okay. How do we settle?',
    picture:
      '$852.61 spent this period across 12 expenses. Kelu chipped in $301.80, you $257.21, Tavi $149.85, Lunda $143.75.',
    heading: PERIOD_SPAN,
    note: `${PERIOD.length} expenses`,
    total: periodTotal(),
    rows: chippedIn().map(({ key, cents }) => ({ key, face: key, text: personName(key), cents })),
  },
  {
    key: 'settle',
    ms: 7000,
    title: 'Settle easily.',
    body: 'Hovi works out who pays whom, in the least transactions possible.',
    button: 'Set up my house',
    picture: 'Settled. Lunda pays Kelu $65.84. Tavi pays Kelu $20.56 and you $43.10.',
    heading: 'Settle up',
    note: PERIOD_SPAN,
    total: periodTransfers().reduce((sum, { cents }) => sum + cents, 0),
    rows: periodTransfers().map(({ from, to, cents }) => ({
      key: `${from}-${to}`,
      face: from,
      text: `${personName(from)} → ${personName(to)}`,
      cents,
    })),
  },
];
