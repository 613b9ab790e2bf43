import { handoverReport, handoverText } from './handover-report';

const NOW = new Date('2026-07-20T12:00:00');
const couch = {
  id: 'couch',
  house_id: 'house',
  name: 'Couch',
  price: 800,
  life_months: 24,
  purchased_on: '2026-01-31',
  created_by: 'ada',
  asset_contributions: ['ada', 'ben'].map((user_id) => ({ asset_id: 'couch', user_id, amount: 400 })),
};
const worn = { ...couch, id: 'fan', name: 'Fan', purchased_on: '2020-01-01' };
const orphan = { ...couch, id: 'lamp', name: 'Lamp', asset_contributions: [] };
const expense = {
  paid_by: 'ada',
  amount: 120,
  deleted_at: null,
  expense_splits: ['ada', 'ben', 'cleo', 'dora'].map((user_id) => ({ user_id, amount: 30 })),
};
const labels = { houseName: 'The Mill', name: 'Ben', month: '2026-07', currency: 'GBP' };

test.each([
  ['ada', 90, ['Couch'], 390],
  ['ben', -30, ['Couch'], 270],
  ['cleo', -30, [], -30],
  ['zoe', 0, [], 0],
])('%s: a balance of %d, bought out of %j, comes to %d', (user, balance, names, total) => {
  const report = handoverReport(
    user,
    [expense, { ...expense, deleted_at: 'then' }],
    [couch, worn, orphan],
    NOW,
  );
  expect([report.balance, report.buyOuts.map(({ name }) => name), report.total]).toEqual([
    balance,
    names,
    total,
  ]);
});

test('the shared text says who pays whom', () => {
  const text = (user: string) => handoverText(handoverReport(user, [expense], [couch], NOW), labels);
  expect(text('ben')).toBe(
    [
      '🏠 The Mill — handover for Ben',
      '',
      'July 2026 balance: they owe house £30.00',
      'Couch share buy-out: £300.00',
      '',
      '➡️ House pays Ben £270.00 total',
      '',
      'via Hovi',
    ].join('\n'),
  );
  expect(text('cleo')).toContain('➡️ Ben pays the house £30.00 total');
});
