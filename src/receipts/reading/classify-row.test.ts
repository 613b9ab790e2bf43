import { classifyRow, isTenderLabel } from './classify-row';

test.each([
  ['BANANAS 3.42', { kind: 'item', name: 'BANANAS', cents: 342, quantity: null, signed: true }],
  ['PEARS 3.42', { kind: 'item', name: 'PEARS', signed: false }],
  ['SHAMPOO $18.99^', { kind: 'item', name: 'SHAMPOO', cents: 1899 }],
  ['Mon-Fri 8.30-20.00 Sat-Sun 8.30-19.00', { kind: 'skip' }],
  ['SUN CREAM 9.00 -2.00', { kind: 'modifier', cents: -200 }],
  ['MILK $3.10', { kind: 'item', name: 'MILK', cents: 310, signed: true }],
  ['MILK AS 3.10', { kind: 'item', name: 'MILK', cents: 310, signed: true }],
  ['TOTAL 18.22', { kind: 'total', cents: 1822 }],
  ['SUBTOTAL 18.22', { kind: 'subtotal', cents: 1822 }],
  ['GST INCLUDED IN TOTAL 4.16', { kind: 'total', cents: 416 }],
  ['TOTAL GST 1.66', { kind: 'skip' }],
  ['TOTAL SAVINGS 2.00', { kind: 'skip' }],
  ['SPLIT BY 4 24.20', { kind: 'skip' }],
  ['BANQUET PER PERSON 59.00', { kind: 'item', cents: 5900 }],
  ['TOTAL', { kind: 'bare' }],
  ['ROUNDING', { kind: 'rounding-label' }],
  ['ROUNDING -0.02', { kind: 'line', line: 'round_off', name: 'Round off', cents: -2 }],
  ['ROUNDING 0.12', { kind: 'skip' }],
  ['ROUND 0.02', { kind: 'line', line: 'round_off', cents: 2 }],
  ['round 0.12', { kind: 'item', name: 'round', cents: 12 }],
  ['CASH OUT 50.00', { kind: 'cashout', cents: 5000 }],
  ['CASH 60.00', { kind: 'tender', cents: 6000 }],
  ['AMOUNT DUE 45.80', { kind: 'tender', cents: 4580 }],
  ['Amount 66.00', { kind: 'tender', cents: 6600 }],
  ['EFTPOS', { kind: 'skip' }],
  ['EFTPQS 91.55', { kind: 'tender', cents: 9155 }],
  [
    '0.512kg @ $5.99/kg 3.07',
    { adjustment: 'weight', quantity: 0.512, unit: 'kg', unitCents: 599, impliedCents: 307, cents: 307 },
  ],
  ['512g @ $1.20 / 100g 6.14', { adjustment: 'weight', quantity: 0.512, unit: '100g', impliedCents: 614 }],
  ['2 @ $1.50 3.00', { adjustment: 'quantity', quantity: 2, unitCents: 150, impliedCents: 300, cents: 300 }],
  ['2.@ 2.90 5.80', { adjustment: 'quantity', quantity: 2, unitCents: 290 }],
  ['2 x 1.50 MILK 3.00', { kind: 'item', name: '2 x 1.50 MILK', cents: 300 }],
  ['VOID MILK 3.10', { adjustment: 'void', descriptor: 'MILK', cents: 310 }],
  ['SPECIAL K CEREAL 5.00', { kind: 'item', name: 'SPECIAL K CEREAL', cents: 500 }],
  ['SPECIAL -1.00', { adjustment: 'discount', descriptor: '', cents: -100 }],
  [
    'WOOLWORTHS MILK 3L 2 @ $2.50 5.00',
    { kind: 'item', name: 'WOOLWORTHS MILK 3L', cents: 500, quantity: 2, unitCents: 250 },
  ],
  ['EGGS 12PK $6.20 each 6.20', { kind: 'item', name: 'EGGS 12PK', cents: 620, quantity: null }],
  ['MEAL DEAL 10.00', { adjustment: 'promotion', descriptor: '', cents: 1000 }],
  ['CONTAINER DEPOSIT 10c', { adjustment: 'deposit', descriptor: '10c', cents: null }],
  ['STAFF DISCOUNT -2.00', { kind: 'line', line: 'bill_discount', name: 'STAFF DISCOUNT', cents: -200 }],
  ['2 for $5.00', { adjustment: 'promotion', multibuy: { count: 2, cents: 500 } }],
  ['CARD SURCHARGE 1.5% 0.45', { kind: 'line', line: 'surcharge', cents: 45 }],
  ['DELIVERY 5.00', { kind: 'line', line: 'fee', cents: 500 }],
  ['TIP 4.00', { kind: 'line', line: 'tip', cents: 400 }],
  ['LAPTOP 5000.00', { kind: 'item', cents: 500_000 }],
  ['LAPTOP 5000.01', { kind: 'bare' }],
  ['3.42', { kind: 'skip' }],
  ['12/03/26 BANANAS 3.42', { kind: 'skip' }],
  ['', { kind: 'skip' }],
])('%j is read', (row, expected) => {
  expect(classifyRow(row)).toMatchObject(expected);
});

test('a way to pay is known by its word', () => {
  expect(['EFTPOS', 'EFTPOS 3.00', 'MILK'].map(isTenderLabel)).toEqual([true, false, false]);
});
