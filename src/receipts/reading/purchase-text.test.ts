/*
 * Checks which day and time extractPurchaseMoment picks from the rows of a receipt, with today
 * held at 2026-12-17. Each case joins its rows with " / ", which leaves the slashes inside dates
 * alone.
 */
import { extractPurchaseMoment } from './purchase-text';

test.each([
  ['12/03/26', '2026-03-12', null],
  ['1.2.2026', '2026-02-01', null],
  ['Tue 3 Mar 2026 14:05', '2026-03-03', '14:05'],
  ['Mar 3, 2026 2:05 pm', '2026-03-03', '14:05'],
  ['Sept 5 26', '2026-09-05', null],
  ['Margherita 2 17,00', null, null],
  ['13/25/2026', null, null],
  ['05/06/202', null, null],
  ['31/02/2026 10:00', null, null],
  ['10:15', null, null],
  ['01/05/26 / TIME 12:30 am', '2026-05-01', '00:30'],
  ['01/05/26 09:00 / 08:00 / 01/05/26', '2026-05-01', '09:00'],
  ['01/05/26 / 31/12/26', '2026-05-01', null],
  ['31/12/26 / 30/12/26', '2026-12-31', null],
  ['2026-12-10 18:04', '2026-12-10', '18:04'],
  ['2026/2/3', '2026-02-03', null],
  ["10 Dec '26", '2026-12-10', null],
  ['10DEC26', '2026-12-10', null],
  ['10/12/2026 / Returns accepted until 16/12/2026', '2026-12-10', null],
  ['10/12/2026 13:08 Till 4', '2026-12-10', '13:08'],
  ['Visa ending 4411 10/12/2026', '2026-12-10', null],
  ['Received 4/12/2026 / Rent to 16/12/2026', '2026-12-04', null],
  ['Received 10/12/2026 / Rent 12/12/2026 to 25/12/2026', '2026-12-10', null],
  ['10/12/2826 18:04', '2026-12-10', '18:04'],
  ['Invoice date 4 Dec 2026 / Due date 16 Dec 2026', '2026-12-04', null],
])('%j is a moment', (rows, purchaseDate, purchaseTime) => {
  // With this today, 16/12/2026 is already past, so only the words before it can rule it out.
  // 31/12/26 is still to come and loses to 01/05/26; when both days are to come, the first row
  // wins.
  expect(extractPurchaseMoment(rows.split(' / '), '2026-12-17')).toEqual({ purchaseDate, purchaseTime });
});
