/*
 * Checks the sums of a handover report and the message made from it, against a fixed date so that
 * asset values don't drift.
 */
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
/**
 * Long past its 24 months, so it is worth nothing and must not be listed.
 */
const worn = { ...couch, id: 'fan', name: 'Fan', purchased_on: '2020-01-01' };
const orphan = { ...couch, id: 'lamp', name: 'Lamp', asset_contributions: [] };
const labels = { houseName: 'The Mill', name: 'Ben', currency: 'GBP' };

// By July the couch is worth 600 of its 800, so each half pays out 300: ada gets 90 + 300 = 390,
// ben -30 + 300 = 270. cleo paid for nothing and just owes her 30.
test.each([
  ['ada', 9000, ['Couch'], 390],
  ['ben', -3000, ['Couch'], 270],
  ['cleo', -3000, [], -30],
  ['zoe', 0, [], 0],
])('%s: an open balance of %d cents, bought out of %j, comes to %d', (user, cents, names, total) => {
  const report = handoverReport(user, cents, [couch, worn, orphan], NOW);
  expect([report.buyOuts.map(({ name }) => name), report.total]).toEqual([names, total]);
});

test('the shared text says who pays whom', () => {
  const text = (user: string) => handoverText(handoverReport(user, -3000, [couch], NOW), labels);
  expect(text('ben')).toBe(
    [
      '🏠 The Mill — handover for Ben',
      '',
      'Open balance: they owe house £30.00',
      'Couch share buy-out: £300.00',
      '',
      '➡️ House pays Ben £270.00 total',
      '',
      'via Hovi',
    ].join('\n'),
  );
  expect(text('cleo')).toContain('➡️ Ben pays the house £30.00 total');
});
