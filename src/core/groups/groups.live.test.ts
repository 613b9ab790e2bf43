/*
 * Takes groups, balances and placeholder spots through whole stories, with several users signed in
 * one after another. The module's functions act for whoever is signed in, while the household
 * helpers are told who spends or settles. Amounts are in cents, and a negative balance means that
 * the member owes money.
 */
import { onDataChanged } from '@/core/data/data-changed';
import { track } from '@/core/statistics/usage-statistics';
import { atHome, newAppUser, signInApp } from '@/core/testing';
import { newTrip, refusal, settle, settlements, spend } from '../../../local/household';
import { balanceCentsOf, fetchGroupBalances, fetchMyTripMoney, fetchSettlementBalances } from './balances';
import {
  fetchGroup,
  fetchMyGroups,
  houseNameErrorMessage,
  isNoteChanged,
  setGroupNote,
  setHouseName,
  updateGroupSettings,
} from './groups';
import { activeMembers, fetchGroupMembers, isPlaceholder } from './members';
import {
  absorbPlaceholder,
  addPlaceholderMember,
  claimErrorMessage,
  claimPlaceholder,
  createClaimCode,
  placeholderErrorMessage,
  previewClaim,
  removePlaceholder,
} from './placeholders';

jest.mock('@/core/statistics/usage-statistics', () => ({ track: jest.fn() }));

/**
 * One listener serves the whole file; its calls are cleared before each test, so the counts below
 * belong to a single test.
 */
const changes = jest.fn();
beforeAll(() => void onDataChanged(changes));
beforeEach(() => jest.clearAllMocks());

/**
 * Gives null when the call succeeds, so a refusal that fails to come shows up as a mismatch.
 */
const wordsOf = async (call: Promise<unknown>, words: (error: unknown) => string) =>
  call.then(
    () => null,
    (error) => words(error),
  );

test('what members write of their group is what the next read shows', async () => {
  const { id, ben } = await atHome();
  await setHouseName(id, ' Tree house ');
  await setGroupNote(id, 'Bins on Monday', '');
  // Repeating a write is accepted although the note is no longer empty; a different text with the
  // same third argument is refused, and the first note stands.
  await setGroupNote(id, 'Bins on Monday', '');
  expect(isNoteChanged(await setGroupNote(id, 'Wifi: koala', '').catch((error) => error))).toBe(true);
  await updateGroupSettings(id, { features: { alerts: false } });
  expect(await fetchGroup(id)).toMatchObject({
    name: 'Tree house',
    note: 'Bins on Monday',
    features: { alerts: false },
    settings: {},
  });
  expect(await wordsOf(setHouseName(id, ' '), houseNameErrorMessage)).toBe('The house needs a name.');

  await signInApp(ben);
  expect(await wordsOf(setHouseName(id, 'Mine'), houseNameErrorMessage)).toBe(
    'Only an admin can rename the house.',
  );
  // To somebody outside the house it looks as if it did not exist: null, not an error.
  await newAppUser('Olga');
  expect(await fetchGroup(id)).toBeNull();
  expect(await fetchMyGroups('trip')).toEqual([]);
});

test('balances are those of the open period, or of the settle-ups asked for', async () => {
  const { id, ada, ben } = await atHome();
  await spend(ada, id, { [ben.id]: 1050 });
  await settle(ada, id);
  await spend(ben, id, { [ada.id]: 300 });
  const [settlement] = await settlements(ada, id);

  const open = await fetchGroupBalances(id);
  // Only Ben's 300 after the settle-up counts. With the settled 1050 included, Ada would stand at
  // 750.
  expect([balanceCentsOf(open, ada.id), balanceCentsOf(open, ben.id)]).toEqual([-300, 300]);
  // The house's own id is no member's, so this takes the fallback of 0.
  expect(balanceCentsOf(open, id)).toBe(0);
  const settled = await fetchSettlementBalances(id, [settlement!.id]);
  expect(settled.get(settlement!.id)?.get(ada.id)).toMatchObject({
    paid_cents: 1050,
    share_cents: 0,
    balance_cents: 1050,
  });
  expect(await fetchSettlementBalances(id, [])).toEqual(new Map());

  const trip = await newTrip('Cleo', 'Dora');
  const [cleo, dora] = trip.people;
  await spend(cleo, trip.id, { [cleo.id]: 200, [dora.id]: 500 });
  await signInApp(dora);
  // Cleo paid 200 + 500 = 700 for the trip, and Dora owes her share of 500.
  expect(await fetchMyTripMoney()).toEqual(new Map([[trip.id, { cents: -500, spentCents: 700 }]]));
  expect((await fetchMyGroups('trip')).map((group) => group.id)).toEqual([trip.id]);
});

test('a spot for somebody who is not on Hovi yet is taken over with its code, once', async () => {
  const { id, ada, ben } = await atHome();
  const spot = await addPlaceholderMember(id, ' Zoe ');
  expect(spot.name).toBe('Zoe');
  // Gives the spot a debt, which is why it cannot be removed below and what Zoe takes over later.
  await spend(ada, id, { [spot.id]: 700 });
  const before = await fetchGroupMembers(id);
  expect(before.map(({ user_id }) => user_id)).toEqual([ada.id, ben.id, spot.id]);
  expect(before.map(({ profile }) => isPlaceholder(profile))).toEqual([false, false, true]);
  expect(await wordsOf(removePlaceholder(id, spot.id), placeholderErrorMessage)).toBe(
    'They still owe or are owed money. Settle up first.',
  );
  expect(await wordsOf(absorbPlaceholder(id, spot.id), placeholderErrorMessage)).toBe(
    'Only a trip guest’s share can be taken over.',
  );
  const { code } = await createClaimCode(id, spot.id);
  // Adding the spot, the two refusals and making the code come to one signal together.
  expect(changes).toHaveBeenCalledTimes(1);

  const zoe = await newAppUser('Zoe Lee');
  // Lower case and spaces around the code must not matter, as people type it by hand.
  const typed = ` ${code.toLowerCase()} `;
  expect(await previewClaim(typed)).toMatchObject({
    placeholder_name: 'Zoe',
    group_id: id,
    group_type: 'house',
  });
  expect(await claimPlaceholder(typed)).toEqual({ id, type: 'house' });
  expect(changes).toHaveBeenCalledTimes(2);
  expect(track).toHaveBeenCalledWith('house_joined', { house_id: id, via: 'claim' });
  const after = await fetchGroupMembers(id);
  expect(activeMembers(after).map(({ user_id }) => user_id)).toContain(zoe.id);
  // The spot's row stays in the list, marked as left and pointing to Zoe's account, while its debt
  // of 700 now stands under her id.
  expect(after.find(({ user_id }) => user_id === spot.id)).toMatchObject({
    left_at: expect.any(String),
    profile: { is_placeholder: true, merged_into: zoe.id },
  });
  expect(balanceCentsOf(await fetchGroupBalances(id), zoe.id)).toBe(-700);

  await newAppUser('Olga');
  // A used code is refused with a code of its own, and neither this nor the failed preview signals
  // a change.
  expect(await refusal(claimPlaceholder(code))).toBe('WC003');
  expect(await wordsOf(previewClaim('QQQQQQ'), claimErrorMessage)).toBe('That code does not match anything.');
  expect(changes).toHaveBeenCalledTimes(2);
});

test('seats, and equal payments for them, stand in the order in which the seats were made, as lists put ties by id', async () => {
  const { id, ada } = await atHome();
  const seats: string[] = [];
  // The seats are made one after another, since the order of their making is what is tested.
  for (const name of ['Seat 2', 'Seat 3', 'Seat 4', 'Seat 5', 'Seat 6'])
    seats.push((await addPlaceholderMember(id, name)).id);
  // The shares go in reversed, so the expected order cannot come from the order of entry. Equal
  // sums of 2000 leave the id as the tie-breaker.
  await spend(ada, id, Object.fromEntries([...seats].reverse().map((seat) => [seat, 2000])));
  await settle(ada, id);
  const [settled] = await settlements(ada, id);
  const payments = (settled?.settlement_transfers ?? []).sort((a, b) => (a.id < b.id ? -1 : 1));
  expect(payments.map(({ from_user }) => from_user)).toEqual(seats);
  // Sorting a copy shows that the ids themselves rise in the order of making.
  expect([...seats].sort()).toEqual(seats);
});
