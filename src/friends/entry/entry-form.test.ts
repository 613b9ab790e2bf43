import { amountOrBlank, type EntryForm, entryOf, halfOf, missing, modeOf, newForm } from './entry-form';

jest.mock('../ledger/ledger-entries', () => ({ newEntryId: () => 'id' }));

const form = (fields: Partial<EntryForm>): EntryForm => ({ ...newForm('sam', undefined), ...fields });

test.each([
  ['sam', 'they_paid', 'settle'],
  ['sam', 'i_owe', 'iou'],
  ['sam', 'nonsense', 'iou'],
  [null, 'they_paid', 'iou'],
])('with %j, a link of the kind %j opens as %s', (friend, kind, mode) => {
  expect(modeOf(friend, kind)).toBe(mode);
});

test.each<[string, Partial<EntryForm>, number, string, number]>([
  ['everything that the friend owes', {}, 5000, 'they_paid', 5000],
  ['everything that the user owes', {}, -2000, 'i_paid', 2000],
  ['a part', { part: true, amount: '12.5' }, 5000, 'they_paid', 1250],
  ['no part as large as the balance', { part: true, amount: '50' }, 5000, 'they_paid', 0],
  ['no part of one cent', { part: true, amount: '0.01' }, 1, 'they_paid', 0],
])('a payment covers %s', (_, fields, balance, kind, cents) => {
  expect(entryOf('settle', form(fields), balance)).toEqual({ kind, cents });
});

test('an IOU takes what is typed, and says what is missing', () => {
  const typed = form({ amount: '12.', direction: 'in' });
  expect(entryOf('iou', typed, 0)).toEqual({ kind: 'i_owe', cents: 1200 });
  const point = form({ amount: '.' });
  expect(missing('iou', point, entryOf('iou', point, 0))).toBe('Enter an amount to continue');
  expect(missing('iou', { ...typed, friendId: null }, { kind: 'i_owe', cents: 1200 })).toBe(
    'Pick who it’s with',
  );
});

test('half of a balance is offered first, where it can be parted', () => {
  expect([halfOf(5000), halfOf(-333), halfOf(1), amountOrBlank(0)]).toEqual(['25.00', '1.67', '', '']);
});
