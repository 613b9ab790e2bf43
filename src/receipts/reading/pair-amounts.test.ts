import { pairOrphanAmounts } from './pair-amounts';

test.each([
  [
    'a total two rows below its word',
    'PEARS 3.42 / TOTAL / EFTPOS / 3.42',
    'PEARS 3.42 / TOTAL 3.42 / EFTPOS',
  ],
  ['a price below its name', 'PEARS / 3.42 / TOTAL 3.42', 'PEARS 3.42 / TOTAL 3.42'],
  ['a price with its currency', 'PEARS / SGD 3.42 / TOTAL 3.42', 'PEARS SGD 3.42 / TOTAL 3.42'],
  [
    'a price below its measure',
    'LAMB / 0.5 kg x $40.00/kg / $20.00 / PORK / 4 pcs x $4.50 / $18.00 / TOTAL 38.00',
    'LAMB / 0.5 kg x $40.00/kg $20.00 / PORK / 4 pcs x $4.50 $18.00 / TOTAL 38.00',
  ],
  [
    'prices below an order’s total',
    'ORDER TOTAL 15.00 / LAMP / Qty: 1 / 9.00 / RUG / 6.00 / TOTAL / 15.00 / THANKS / 5.00',
    'ORDER TOTAL 15.00 / LAMP / Qty: 1 9.00 / RUG 6.00 / TOTAL 15.00 / THANKS / 5.00',
  ],
  [
    'a size, a count or a seller above a price',
    'SHIRT / Size M, White / $69.95 / SOCKS / 2 / $25.00 / LAMP / Sold by: Lumen AU / $9.00',
    'SHIRT $69.95 / Size M, White / SOCKS $25.00 / 2 / LAMP $9.00 / Sold by: Lumen AU',
  ],
  ['amounts below the total', 'TOTAL 3.42 / THANKS / 5.00', 'TOTAL 3.42 / THANKS / 5.00'],
  ['a rounding amount', 'PEARS / ROUNDING / 0.03', 'PEARS / ROUNDING / 0.03'],
])('%s', (_, rows, paired) => {
  expect(pairOrphanAmounts(rows.split(' / '))).toEqual(paired.split(' / '));
});
