/*
 * Checks that the spoken description of each value scene holds the figures worked out from the
 * demo data. The descriptions are fixed strings, so a change to that data fails here until the
 * wording is edited to match.
 */
import {
  chippedIn,
  DAYS_BILL_DAYS,
  DAYS_LUNDA_AWAY,
  daysHomeSplit,
  PEOPLE,
  PERIOD,
  periodTotal,
  periodTransfers,
  RECEIPT,
  receiptItemShares,
  receiptTotal,
} from '@/first-run/demo';
import { type SceneKey, VALUE_SCENES } from './value-scenes';

const amount = (cents: number) => `$${(cents / 100).toFixed(2)}`;
const { shares, equal } = daysHomeSplit();

test.each<[SceneKey, (string | number)[]]>([
  ['snap', [amount(receiptTotal()), `${RECEIPT.length} items`]],
  ['personal', PEOPLE.map(({ key }) => amount(receiptItemShares()[key]))],
  [
    'days',
    [`${DAYS_LUNDA_AWAY} of ${DAYS_BILL_DAYS} days`, `${amount(shares.lunda)}, not ${amount(equal.lunda)}`],
  ],
  [
    'period',
    [amount(periodTotal()), `${PERIOD.length} expenses`, ...chippedIn().map(({ cents }) => amount(cents))],
  ],
  ['settle', periodTransfers().map(({ cents }) => amount(cents))],
])('what is read out of "%s" has the figures that are drawn', (key, figures) => {
  // Each figure is looked for on its own, so the wording and the order around it are free.
  const { picture } = VALUE_SCENES.find((scene) => scene.key === key)!;
  for (const figure of figures) expect(picture).toContain(figure);
});
