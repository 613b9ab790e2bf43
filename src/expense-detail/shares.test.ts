/*
 * Checks the words that explain a person's share of an expense, and the count of days at home
 * behind a prorated bill. Shares are written in cents and turned into an expense by one helper,
 * while another asks for the explanations with Ana as the viewer. In the receipt cases the signed
 * amounts in a sentence add up to the person's share, which is the rule to keep when changing an
 * expectation.
 */
import { homeDays } from './days-home';
import type { ExpenseDetail } from './expense-data';
import { whyShare } from './why-share';

/**
 * The amount is the sum of the shares, not of the items: 334, 333 and 333 cents make 10. The given
 * fields are spread last, so they replace the defaults, and items must be chosen to suit the
 * shares.
 */
const expense = (shares: Record<string, number>, fields: Partial<ExpenseDetail> = {}) =>
  ({
    amount: Object.values(shares).reduce((sum, cents) => sum + cents, 0) / 100,
    paid_by: 'ana',
    split_mode: 'equal',
    expense_splits: Object.entries(shares).map(([user_id, cents]) => ({ user_id, amount: cents / 100 })),
    expense_items: [],
    ...fields,
  }) as unknown as ExpenseDetail;
const why = (detail: ExpenseDetail, ...people: string[]) =>
  people.map((id) => whyShare(detail, id, { viewerId: 'ana', currency: 'AUD' }));

test('whoever pays the odd cents learns of it', () => {
  // 1000 cents among three is 333 each with 1 left, which Ana pays here.
  const odd = expense({ ana: 334, ben: 333, cai: 333 });
  expect(why(odd, 'ana', 'ben')).toEqual(['Includes the 1¢ rounding', '']);
  expect(why(expense({ ben: 334, ana: 333, cai: 333 }), 'ben')).toEqual(['Covers the 1¢ rounding']);
  // 1001 cents among three leaves 2, so two people carry 1¢ each and the third gets no
  // explanation.
  const two = expense({ ana: 334, ben: 334, cai: 333 });
  expect(why(two, 'ana', 'ben', 'cai')).toEqual([
    'Includes 1¢ of the rounding',
    'Covers 1¢ of the rounding',
    '',
  ]);
  expect(why(expense({ ana: 250, ben: 250 }), 'ana', 'ben')).toEqual(['', '']);
});

test('amounts that people typed have no rounding, weights and days do', () => {
  // Weights of 2 and 1 make 666.67 and 333.33 of 1000 cents. Rounded down that is 666 and 333, so
  // Ana's 667 holds the odd cent.
  const shares = { ana: 667, ben: 333 };
  expect(why(expense(shares, { split_mode: 'shares' }), 'ana')).toEqual(['']);
  expect(why(expense(shares, { split_mode: 'shares', split_weights: { ana: 2, ben: 1 } }), 'ana')).toEqual([
    'Includes the 1¢ rounding',
  ]);
  // Cai was home for 0 days and has no share, which must not hide the rounding of the others.
  const days = { period_days: 3, home: { ana: 2, ben: 1, cai: 0 } };
  expect(why(expense(shares, { split_mode: 'prorated', split_days: days }), 'ana')).toEqual([
    'Includes the 1¢ rounding',
  ]);
});

test('a receipt tells what each person had for themselves', () => {
  const line = { price: 4.5, personal_user_id: null, owner_units: null, quantity: null };
  const milk = { ...line, name: 'Milk', is_personal: true, personal_user_ids: ['ana', 'ben'] };
  const bread = { ...line, name: 'Bread', is_personal: false, personal_user_ids: null };
  const receipt = (items: object[]) =>
    expense({ ana: 450, ben: 450 }, { split_mode: 'custom', expense_items: items as never });
  expect(why(receipt([milk, bread]), 'ben')).toEqual(['$2.25 shared + $2.25 for milk (split 2)']);
  expect(why(receipt([bread]), 'ben')).toEqual(['']);
  const odd = [
    { ...milk, price: 2.75 },
    { ...bread, price: 6.25 },
  ];
  // The halves are $3.125 and $1.375. Rounding both up would give $4.51, so one goes down to keep
  // Ben's $4.50.
  expect(why(receipt(odd), 'ben')).toEqual(['$3.12 shared + $1.38 for milk (split 2)']);
  // Somebody who has left pays more of the milk than it costs by now.
  const kept = expense({ ana: 300, ben: 150 }, { split_mode: 'custom', expense_items: [milk] as never });
  // Ben's half of the milk is $2.25 but his share only $1.50, so the shared part turns negative.
  expect(why(kept, 'ben')).toEqual(['$2.25 for milk (split 2) − $0.75 shared']);
  const pie = { ...milk, name: 'Pie', price: 5.5, personal_user_ids: ['ben'] };
  const discount = { ...milk, name: 'Discount', price: -2, personal_user_ids: ['ana', 'ben'] };
  expect(why(receipt([pie, discount]), 'ben')).toEqual(['$5.50 for pie − $1.00 for discount (split 2)']);
  const tea = { ...pie, name: 'Tea', personal_user_ids: ['ana'] };
  const voucher = { ...bread, name: 'Voucher', price: -3 };
  // Half of the bread is $0.50 and half of the voucher $1.50. The voucher is named by itself and
  // not taken off the shared part: 0.50 + 5.50 − 1.50 = 4.50.
  expect(why(receipt([pie, tea, { ...bread, price: 1 }, voucher]), 'ben')).toEqual([
    '$0.50 shared + $5.50 for pie − $1.50 for voucher (split 2)',
  ]);
  const halfCents = (price: number) =>
    receipt([
      { ...pie, price },
      { ...discount, price: -2.25 },
    ]);
  // Half the discount is $1.125, shown as $1.12 so that the line ends at $4.50 and no shared part
  // of half a cent appears.
  expect(why(halfCents(5.62), 'ben')).toEqual(['$5.62 for pie − $1.12 for discount (split 2)']);
  expect(why(halfCents(5), 'ben')).toEqual(['$0.62 shared + $5.00 for pie − $1.12 for discount (split 2)']);
  const beer = {
    ...milk,
    name: 'Beer',
    price: 2.57,
    quantity: 2,
    owner_units: [1],
    personal_user_ids: ['ben'],
  };
  const half = expense({ ana: 128, ben: 129 }, { split_mode: 'custom', expense_items: [beer] as never });
  // One of two beers is $1.285, and Ben's 129 cents hold the rounded-up half. Only Ana has a
  // weight, so the other beer is hers alone.
  expect(why({ ...half, split_weights: { ana: 1 } }, 'ben')).toEqual(['$1.29 for 1 of 2 beer']);
  // Ana shared the rest too, and the discount took all of it off her.
  const all = {
    split_weights: { ana: 1, ben: 1 },
    expense_items: [pie, { ...discount, price: -4 }] as never,
  };
  // The items make $1.50 of a $4.50 bill, which leaves $3.00, or $1.50 each. Half the discount is
  // $2.00, $0.50 more than Ana has to pay, so Ben's part of it grows to $2.50.
  expect(why(expense({ ben: 450 }, { split_mode: 'custom', ...all }), 'ben')).toEqual([
    '$1.50 shared + $5.50 for pie − $2.50 for discount (split 2)',
  ]);
});

test('days at home: stored ones hold, else the absences, else everybody was there', () => {
  const bill = expense({ ana: 3000, ben: 2000 }, { split_mode: 'prorated' });
  const june = { start: '2025-06-01', end: '2025-06-30' };
  const away = new Map([['ben', 20]]);
  // The map's 20 comes out as Ben's days at home, not as days away. Together with Ana's 30 that
  // makes 50 person days, and $50 over them is $1 a day.
  expect(homeDays(bill, june, away)).toMatchObject({
    periodDays: 30,
    personDays: 50,
    perDay: 1,
    people: [
      { userId: 'ana', home: 30, away: 0 },
      { userId: 'ben', home: 20, away: 10 },
    ],
  });
  const stored = { ...bill, split_days: { period_days: 28, home: { ana: 40, ben: 7 } } };
  // Ana's stored 40 is held to the period's 28 days, and Ben's stored 7 wins over the 20 in the
  // map.
  expect(homeDays(stored, june, away).people.map(({ home }) => home)).toEqual([28, 7]);
});
