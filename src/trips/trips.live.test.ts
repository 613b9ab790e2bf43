/*
 * Follows trips through the app's own data calls and real requests: one is made, edited, ended,
 * reopened and refused deletion, another takes in a late joiner, and a third is looked up from a
 * parked invite code. Steps within a test build on each other, so their order matters, and a trip
 * is fetched again after a change because the record in hand stays as it was. Who is signed in
 * matters too: `newAppUser` and `signInApp` set whose session the app's calls use, while `ask` and
 * `spend` are told the person.
 */
import { fetchUnsettledExpenses } from '@/core/expenses/open-period';
import { balanceCentsOf, fetchGroupBalances } from '@/core/groups/balances';
import { fetchGroup } from '@/core/groups/groups';
import { fetchGroupMembers } from '@/core/groups/members';
import { clearPendingInvite, savePendingInvite } from '@/core/invitations/parked-codes';
import type { GroupRecord } from '@/core/records';
import { newAppUser, signInApp, signOutApp } from '@/core/testing';
import { addDays, todayStr } from '@/money/dates';
import { ask, moveIn, refusal, spend } from '../../local/household';
import { newPerson, type TestPerson } from '../../local/testing';
import { readParked } from './invitation/use-parked-trip';
import { addLateJoiner, answerLateJoin, fetchLateJoins } from './late-joiners/late-join-data';
import { lateJoiners } from './late-joiners/late-join-rules';
import {
  countTripExpenses,
  createTrip,
  deleteTrip,
  endTrip,
  leaveTrip,
  reopenTripNow,
} from './model/trip-data';
import { tripPhase } from './model/trip-rules';
import { formOf, saveTrip } from './settings/trip-form';

// The trip code gets the browser twin of the push module here, not the one for phones.
jest.mock('@/platform/push', () => jest.requireActual('@/platform/push.web'));

const today = todayStr();

/**
 * Both dates lie in the past, so the trip counts as over from the start: made on the 10th, it runs
 * from the 7th to the 9th.
 */
const startTrip = ({ id }: TestPerson, name: string) =>
  createTrip(id, {
    name,
    currency: 'AUD',
    startDate: addDays(today, -3),
    endDate: addDays(today, -1),
    destination: 'Lorne',
    cover: 'beach',
  });
/**
 * The `!` only quiets the type checker, so this is for trips that must still exist.
 */
const reload = async (trip: GroupRecord) => (await fetchGroup(trip.id))!;
const join = (person: TestPerson, { invite_code }: GroupRecord) =>
  ask(person, 'join_trip', { p_code: invite_code });

test('a trip is made, changed, over, taken up again, and given up', async () => {
  const ada = await newAppUser('Ada');
  const trip = await startTrip(ada, 'Surf');
  expect(trip.settings).toMatchObject({ destination: 'Lorne', cover: 'beach' });
  expect(tripPhase(trip)).toBe('ended');

  // The trip is now over twice, by its date and by hand. Reopening has to undo both: `ended_at`
  // goes, and the end date moves from yesterday to today, or the phase would still be 'ended'.
  await endTrip(trip.id);
  await reopenTripNow(await reload(trip));
  const open = await reload(trip);
  expect([tripPhase(open), open.settings.end_date, open.settings.ended_at]).toEqual([
    'active',
    today,
    undefined,
  ]);

  // Untidy input on purpose: the name has to be trimmed, a blank destination becomes null, and
  // '1,000.5' is read as 1000.50, so 100050 cents.
  const form = {
    ...formOf(open),
    name: ' Surfing ',
    end: null,
    destination: ' ',
    alert: '1,000.5',
    currency: 'NZD',
  };
  // The last argument is true only while the trip has no expenses; here there are none, and the
  // new currency is taken.
  await saveTrip(open, formOf(open), form, (await countTripExpenses(trip.id)) === 0);
  const saved = await reload(trip);
  expect(saved).toMatchObject({
    name: 'Surfing',
    currency: 'NZD',
    settings: { expense_alert_cents: 100050 },
  });
  // The two are cleared differently: the destination stays as a null, while the key of the end
  // date is gone altogether.
  expect([saved.settings.destination, 'end_date' in saved.settings]).toEqual([null, false]);

  // Two forms were open: each saves what was changed in it, and an empty amount means the usual one.
  const opened = formOf(saved);
  await saveTrip(saved, opened, { ...opened, destination: 'Torquay' }, true);
  // This form still holds the empty destination it was opened with. Torquay survives because a
  // field equal to its opening value isn't written.
  await saveTrip(saved, opened, { ...opened, name: 'Waves', alert: '' }, true);
  expect(await reload(trip)).toMatchObject({
    name: 'Waves',
    settings: { destination: 'Torquay', expense_alert_cents: null },
  });

  const ben = await newAppUser('Ben');
  await join(ben, trip);
  // Refused in Ben's session, before there is any expense.
  expect(await refusal(deleteTrip(trip.id))).not.toBeNull();
  await signInApp(ada);
  await spend(ada, trip.id, { [ada.id]: 100, [ben.id]: 100 });
  expect(await countTripExpenses(trip.id)).toBe(1);
  // Ben has a share in an expense by now, so he can't be taken off the trip.
  expect(await refusal(leaveTrip(trip.id, ben.id))).toBe('WT005');
  // Now it is Ada, who made the trip, and she is refused as well.
  expect(await refusal(deleteTrip(trip.id))).not.toBeNull();

  // With nobody else on it and nothing spent, the same person may delete a trip.
  const other = await startTrip(ada, 'Nothing came of it');
  await deleteTrip(other.id);
  expect(await fetchGroup(other.id)).toBeNull();
});

test('a late joiner comes into what was shared before, at once or by asking', async () => {
  const ada = await newAppUser('Ada');
  const trip = await startTrip(ada, 'Surf');
  const ben = await newPerson('Ben');
  await join(ben, trip);
  // Both expenses are split equally, so a third person can be worked into them by dividing the
  // same totals anew.
  const equally = { split_mode: 'equal' };
  await spend(ada, trip.id, { [ada.id]: 500, [ben.id]: 500 }, equally);
  await spend(ben, trip.id, { [ada.id]: 300, [ben.id]: 300 }, equally);
  const zoe = await newPerson('Zoe');
  await join(zoe, trip);

  const [members, { expenses }] = await Promise.all([
    fetchGroupMembers(trip.id),
    fetchUnsettledExpenses(trip.id),
  ]);
  const joiners = lateJoiners(members, expenses);
  // Zoe joined after both expenses and has a share in neither, so she alone is listed, with two
  // ids.
  expect(joiners.map(({ member, expenseIds }) => [member.user_id, expenseIds.length])).toEqual([[zoe.id, 2]]);
  const ids = joiners[0]!.expenseIds;
  // Kept before the spy is set, since calling `globalThis.fetch` inside the mock would call the
  // mock again.
  const real = globalThis.fetch;
  let lost = 0;
  const network = jest.spyOn(globalThis, 'fetch').mockImplementation(async (input, init) => {
    const answer = await real(input, init);
    // The request has already reached the server when its answer is thrown away, and `lost++` lets
    // this happen only the first time. The call must get over that and still report one expense
    // added, not none or two.
    if (String(input).includes('add_late_joiner') && !lost++) throw new TypeError('Failed to fetch');
    return answer;
  });
  // Ada's own expense takes Zoe in at once; Ben's has to wait for his word.
  expect(await addLateJoiner(trip.id, zoe.id, ids)).toEqual({ added: 1, asked: [ben.id], not_allowed: 0 });
  network.mockRestore();

  const waiting = await fetchLateJoins(trip.id);
  expect(waiting).toMatchObject([{ user_id: zoe.id, approver: ben.id, asked_by: ada.id }]);
  const isAsked = (id: string) => waiting.some(({ expense_id }) => expense_id === id);
  const { expenses: now } = await fetchUnsettledExpenses(trip.id);
  // Zoe still lacks a share in Ben's expense, so she counts as a late joiner until expenses
  // already asked about are left out.
  expect([lateJoiners(members, now).length, lateJoiners(members, now, isAsked).length]).toEqual([1, 0]);

  // The request names Ben as approver, so the answer is given in his session.
  await signInApp(ben);
  await answerLateJoin(trip.id, zoe.id, true);
  expect(await fetchLateJoins(trip.id)).toEqual([]);
  // The odd cent goes by the ids.
  expect([-533, -534]).toContain(balanceCentsOf(await fetchGroupBalances(trip.id), zoe.id));
});

test('a parked code is a trip, a trip that is over, or nothing of a trip', async () => {
  const ada = await newAppUser('Ada Long');
  const trip = await startTrip(ada, 'Surf trip');

  // A code left from before would make the first reading something other than 'none'.
  await clearPendingInvite();
  expect(await readParked(true, null)).toEqual({ state: 'none' });
  await savePendingInvite(trip.invite_code);
  // Ada is the one looking, so she isn't counted among the members; signed out, the same trip
  // shows one.
  expect(await readParked(true, ada.id)).toMatchObject({
    state: 'trip',
    ticket: { id: trip.id, memberCount: 0, people: [], organiser: 'Ada' },
  });
  await signOutApp();
  // Signing out must not lose the parked code, which is needed once somebody signs in.
  const { code } = (await readParked(false, null)) as { code: string };
  expect(code).toBe(trip.invite_code);
  expect(await readParked(false, null)).toMatchObject({
    state: 'trip',
    ticket: { cover: 'beach', memberCount: 1, organiser: 'Ada' },
  });

  await signInApp(ada);
  await endTrip(trip.id);
  // Whoever is on it still gets there by the link.
  expect(await readParked(true, ada.id)).toMatchObject({ state: 'trip' });
  // Fetched while Ada is signed in, as the next line moves the session to Ben.
  const house = (await fetchGroup(await moveIn([ada])))!;
  await newAppUser('Ben');
  // The trip's code is still parked, but Ben was never on the trip, so for him it is dead.
  expect(await readParked(true, null)).toMatchObject({ state: 'dead', message: 'That trip has ended.' });
  // A household's code is valid, yet it opens no trip.
  await savePendingInvite(house.invite_code);
  expect(await readParked(true, null)).toEqual({ state: 'none' });
});
