/*
 * Runs the activity feed against a real backend with two people, a shared house, a trip and linked
 * friend ledgers. Each record gets its own day, one to five days back, so the expected order is
 * fixed. The same sources are then turned into rows again without a house, and the loaders are run
 * with failing requests to show that one lost part leaves the others standing.
 */
import { signInApp } from '@/core/testing';
import { ask, newHouse, spend, today, travelTogether } from '../../../local/household';
import { loadHomeData } from '../home-data';
import { activityRows } from './activity-rows';
import { fetchActivitySources } from './recent-sources';

test('one feed of what the user spends at home, on trips, with friends and by splitting bills', async () => {
  const { id: house, people } = await newHouse('Ada Lane', 'Ben Ray');
  const [ada, ben] = people;
  const trip = await travelTogether([ben, ada]);
  const { data: friend } = await ada.client
    .from('personal_friends')
    .insert({ owner_id: ada.id, name: 'Benny Ray' })
    .select()
    .single()
    .throwOnError();
  // Ada's invitation and Ben's acceptance link the two ledgers; the id that comes back is Ada as a
  // friend in Ben's ledger, used for his entry and his split below.
  const code = await ask<string>(ada, 'create_friend_invite', { p_friend: friend.id });
  const bensAda = await ask<string>(ben, 'accept_friend_invite', { p_code: code });

  // The whole amount is Ben's, so Ada has no share and her row shows null.
  await spend(ben, house, { [ben.id]: 900 }, { description: 'Shaver', expense_date: today(-1) });
  await spend(ada, house, { [ada.id]: 250, [ben.id]: 250 }, { expense_date: today(-2) });
  await spend(
    ben,
    trip,
    { [ada.id]: 1000 },
    { description: 'Petrol', category: 'fuel', expense_date: today(-3) },
  );
  // Ben notes that Ada owes him 7; in Ada's feed the same entry reads 'You borrowed' with 700
  // cents.
  await ben.client
    .from('personal_entries')
    .insert({ owner_id: ben.id, friend_id: bensAda, kind: 'they_owe', amount: 7, occurred_on: today(-4) })
    .throwOnError();
  await ask(ben, 'save_personal_split', {
    p_split: null,
    p_description: 'Pizza',
    p_total: 30,
    p_spent_on: today(-5),
    p_paid_by: null,
    p_mode: 'exact',
    p_shares: [
      { friend_id: null, amount: 18 },
      { friend_id: bensAda, amount: 12 },
    ],
  });

  // The loaders read through the app's shared client, not through ada.client, so the app has to be
  // signed in as Ada first.
  await signInApp(ada);
  const sources = await fetchActivitySources(ada.id, Promise.resolve([house, trip]));
  const rows = activityRows({ viewerId: ada.id, houseId: house, ...sources });
  expect(
    rows.map((row) => [row.kind, row.title, row.subtitle, row.cents, row.shareCents, row.payer?.label]),
  ).toEqual([
    ['house', 'Shaver', 'Home', 900, null, 'Ben'],
    ['house', 'Groceries', 'Home', 500, 250, 'You'],
    ['trip', 'Petrol', 'Beach', 1000, null, 'Ben'],
    ['iou', 'You borrowed', 'With Benny', 700, null, undefined],
    ['split', 'Pizza', 'With Ben', 3000, 1200, undefined],
  ]);
  // The second part of each link names the screen that the row opens.
  expect(rows.map(({ href }) => href.split('/')[1])).toEqual([
    'expense-view',
    'expense-view',
    'expense-view',
    'friend',
    'split',
  ]);
  expect(rows[2]?.href).toContain(`?group=${trip}`);

  // Without the house its expenses are gone, also when they are still at hand.
  const away = activityRows({ viewerId: ada.id, houseId: null, ...sources, limit: 2 });
  // The house rows are gone before the limit of 2 applies, so the trip and the IOU move up.
  expect(away.map(({ title, separator }) => [title, separator])).toEqual([
    ['Petrol', null],
    ['You borrowed', 'hairline'],
  ]);
  // Expenses need the group ids and come back empty; entries depend on the friends alone and are
  // still read.
  const lost = await fetchActivitySources(ada.id, Promise.reject(new Error('no groups')));
  expect([lost.expenses.length, lost.entries.length]).toEqual([0, 1]);

  const home = await loadHomeData(null, ada.id);
  expect([home.trips.length, home.activity.expenses.length, home.count]).toEqual([1, 1, 0]);

  // One lost request takes nothing away.
  const answer = globalThis.fetch;
  // Just requests with 'my_groups' in their address fail; the rest go to the real fetch.
  globalThis.fetch = async (input, init) => {
    if (String(input).includes('my_groups')) throw new TypeError('Network request failed');
    return answer(input, init);
  };
  // The earlier result is handed in as what is known, and fetch is restored whether the load
  // succeeds or throws.
  const again = await loadHomeData(null, ada.id, () => home).finally(() => {
    globalThis.fetch = answer;
  });
  // The earlier values stay, and the result is marked as incomplete.
  expect(again).toEqual({ ...home, incomplete: true });
});
