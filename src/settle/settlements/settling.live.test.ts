/*
 * Runs the settle-up functions against a running backend, from locking a period in through
 * payments, IOUs and PayIDs to reopening. Each test makes its own house or trip, so none relies on
 * what another left behind. The household helpers are told who acts, while the app's functions act
 * for whoever signInApp signed in last; the order of sign-ins is therefore part of each scenario.
 * Expenses are given in cents, but a transfer's amount is in whole currency units, so 5000 spent
 * comes back as 50. Refusals are checked by the backend's code, or by the words where the app
 * itself refuses.
 */
import { onDataChanged } from '@/core/data/data-changed';
import { requestExpenseDelete } from '@/core/expenses/change-requests';
import { deleteExpense } from '@/core/expenses/delete-expenses';
import { fetchGroupBalances } from '@/core/groups/balances';
import * as transfers from '@/core/payments/transfer-data';
import type { SettlementTransferRecord } from '@/core/records';
import { signInApp } from '@/core/testing';
import { toCents } from '@/money/money';
import { transferRefusal } from '@/money/transfer-refusal';
import { ask, moveOut, newHouse, newTrip, refusal, spend, travelTogether } from '../../../local/household';
import { service, type TestPerson } from '../../../local/testing';
import { loadHouseSettle } from '../house/house-data';
import { fetchMyPayId, fetchPayIds, saveMyPayId } from '../payid/payid-data';
import { loadTripSettle } from '../trip/trip-settle-data';
import {
  closeSettlement,
  countRequests,
  fetchSettlements,
  fetchWaiting,
  lockInSettlement,
  recalculateTripSettlement,
  reopenSettlement,
} from './settlement-data';

// Jest hoists this call above the imports, so modules loaded by them already get the web variant
// of the push module.
jest.mock('@/platform/push', () => jest.requireActual('@/platform/push.web'));

/**
 * A history of 0 skips the queries for closed settle-ups. It fails when the backend has none open,
 * so tests read from the history once the last payment is done.
 */
const openTransfers = async (group: string) => (await fetchSettlements(group, 0)).open!.settlement_transfers!;
const fromOf = (list: SettlementTransferRecord[], person: TestPerson) =>
  list.find(({ from_user }) => from_user === person.id)!;

test('a house locks in, pays and closes, and everybody’s cents add up', async () => {
  const { id, people } = await newHouse('Ada', 'Ben', 'Cleo');
  const [ada, ben, cleo] = people;
  await signInApp(ada);
  expect(await lockInSettlement(id)).toBeNull();
  // Ada is owed 6666 for this and owes Ben 1 of the next expense, which leaves her 6665. Ben owes
  // 3333 - 2 = 3331 and Cleo 3333 + 1 = 3334, which adds up to the same 6665.
  await spend(ada, id, { [ada.id]: 3334, [ben.id]: 3333, [cleo.id]: 3333 });
  await spend(ben, id, { [ada.id]: 1, [cleo.id]: 1 });

  // Has to be read before the lock-in, which empties the open period's balances; the same figure
  // must then turn up under the settle-up's id.
  const before = await loadHouseSettle(id, false);
  const settlementId = await lockInSettlement(id);
  const locked = await loadHouseSettle(id, false);
  expect(locked.open?.id).toBe(settlementId);
  expect(locked.countsById.get(settlementId!)).toBe(2);
  expect(locked.balancesById.get(settlementId!)!.get(ada.id)!.balance_cents).toBe(
    before.balances.get(ada.id)!.balance_cents,
  );
  expect([locked.expenses, [...(await fetchGroupBalances(id)).values()]]).toEqual([[], []]);

  const list = locked.open!.settlement_transfers!;
  const toAda = list.filter(({ to_user }) => to_user === ada.id);
  expect(toAda.reduce((sum, { amount }) => sum + toCents(amount), 0)).toBe(6665);
  // closeSettlement throws this from readyToClose, before it asks the backend.
  await expect(closeSettlement(locked.open!)).rejects.toThrow('Every transfer has to be confirmed first.');
  await expect(transfers.markPaid(fromOf(list, ben))).rejects.toThrow(
    'Only the person paying it can mark it paid.',
  );

  // Either side can finish a payment: Ada confirms Cleo's as its receiver, and Ben marks his own
  // as paid. With both done the settle-up is in the history, although the one call to
  // closeSettlement was refused.
  await transfers.markReceived(fromOf(list, cleo));
  await signInApp(ben);
  const paid = await transfers.markPaid(fromOf(list, ben));
  expect(paid).toMatchObject({ status: 'paid', paid_by: ben.id });
  const { open, history } = await fetchSettlements(id);
  expect([open, history.map((settlement) => settlement.id)]).toEqual([null, [settlementId]]);
  // Ben is refused although nothing is left to pay; Ada, who locked the period in, can reopen it
  // below.
  expect(await refusal(reopenSettlement(settlementId!))).toBe('WS005');

  await signInApp(ada);
  expect((await loadHouseSettle(id, false)).reopenable).toBe(settlementId);
  await reopenSettlement(settlementId!);
  const reopened = await loadHouseSettle(id, false);
  expect([reopened.expenses.length, reopened.history, reopened.reopenable]).toEqual([2, [], null]);
});

test('a request waits for an answer until its expense is deleted', async () => {
  const { id, people } = await newHouse('Ada', 'Ben');
  const [ada, ben] = people;
  const expense = await spend(ada, id, { [ben.id]: 1000 });
  await signInApp(ben);
  await requestExpenseDelete(expense, ben.id);
  expect(await countRequests(id)).toBe(1);
  // Ada deletes the expense herself and leaves the request unanswered. It must still drop out of
  // the count, since countRequests joins pending edits to expenses that exist.
  await signInApp(ada);
  await deleteExpense({ id: expense });
  expect(await countRequests(id)).toBe(0);
});

test('a settle-up in which somebody still has to pay is found, however many came after it', async () => {
  const { id, people } = await newHouse('Ada', 'Ben');
  const [ada, ben] = people;
  await signInApp(ada);
  const made: (string | null)[] = [];
  for (const cents of [300, 200, 100]) {
    await spend(ada, id, { [ben.id]: cents });
    made.push(await lockInSettlement(id));
    // Gives all settle-ups so far the same creation time. With equal end dates too, neither of the
    // sort keys in fetchSettlements tells them apart, so finding them can't depend on their order.
    await service()
      .from('settlements')
      .update({ created_at: '2026-01-01' })
      .eq('house_id', id)
      .throwOnError();
  }
  // With room for one closed settle-up, the other one can come only from the search for unpaid
  // ones. That search finds both, so the one already listed has to be dropped by its id, or four
  // ids would be compared with three.
  const { open, history } = await fetchSettlements(id, 1);
  expect([open, ...history].map((settlement) => settlement?.id).sort()).toEqual(made.sort());
});

test('Home knows what waits: the house’s settle-up, one’s own payments on trips, and what stays on show', async () => {
  const { id, people } = await newHouse('Ada', 'Ben', 'Cleo');
  const [ada, ben, cleo] = people;
  const trip = await travelTogether(people);
  for (const group of [id, trip]) await spend(ada, group, { [ben.id]: 1000 });
  await ask(ada, 'end_trip', { p_group: trip });
  await signInApp(ada);
  // The awaits in the array run one after the other, the house first. The trip had to be ended
  // before it could be locked in.
  const [ofHouse, ofTrip] = [await lockInSettlement(id), await lockInSettlement(trip)];
  const waiting = async (person: TestPerson, ...kept: string[]) =>
    (await fetchWaiting(person.id, id, kept)).map((settlement) => settlement.id).sort();
  // Ada is owed 1000 in both groups. Cleo has no payment in either: she gets the house's settle-up
  // because it is open, and not the trip's.
  const both = [ofHouse!, ofTrip!].sort();
  expect(await waiting(ada)).toEqual(both);
  await signInApp(cleo);
  expect(await waiting(cleo)).toEqual([ofHouse]);
  await signInApp(ben);
  // Once paid, the trip's settle-up no longer waits for Ben, and he gets it only when its id is
  // among those kept.
  await transfers.markPaid((await openTransfers(trip))[0]!);
  expect([await waiting(ben), await waiting(ben, ofTrip!)]).toEqual([[ofHouse], both]);
});

test('what has not arrived goes back; a part is paid and the rest becomes an IOU that can be refused', async () => {
  const { id, people } = await newHouse('Ada', 'Ben');
  const [ada, ben] = people;
  await spend(ada, id, { [ben.id]: 5000 });
  await signInApp(ben);
  await lockInSettlement(id);
  const [pending] = (await openTransfers(id)) as [SettlementTransferRecord];
  expect((await transfers.fetchIouBlockers(pending.settlement_id)).get(pending.id)).toBeNull();
  // The second argument is the part paid now, in cents. Paying all 5000 would leave nothing to
  // owe, so it is refused; paying 2000 leaves an IOU of 30.00 in the same row, and the paid 20.00
  // gets a row of its own.
  expect(await refusal(transfers.moveToIou(pending, 5000))).toBe('WV010');
  await transfers.moveToIou(pending, 2000);
  const { data: iou } = await ben.client.from('settlement_transfers').select().eq('id', pending.id).single();
  expect(iou).toMatchObject({ status: 'iou', amount: 30 });

  await signInApp(ada);
  const refused = await transfers.refuseIou(iou);
  expect(refused).toMatchObject({ status: 'pending', amount: 30 });
  expect(refused.refused_at).not.toBeNull();
  // The first reminder goes through, and a second one straight after it is refused.
  await transfers.nudgeTransfer(refused);
  expect(await refusal(transfers.nudgeTransfer(refused))).toBe('WV011');

  await signInApp(ben);
  // Ben pays the refused 30.00 and Ada says that it has not arrived. That makes the settle-up the
  // open one again, with the 20.00 paid earlier left as it was.
  const paid = await transfers.markPaid(refused);
  await signInApp(ada);
  const flagged = await transfers.markNotPaid(paid);
  expect(flagged).toMatchObject({ status: 'pending', flagged_by: ada.id });
  expect((await openTransfers(id)).map(({ amount, status }) => [amount, status]).sort()).toEqual([
    [20, 'paid'],
    [30, 'pending'],
  ]);
});

test('a press counts only for the amount that its user saw', async () => {
  const { id, people } = await newHouse('Ada', 'Ben');
  const [ada, ben] = people;
  await spend(ada, id, { [ben.id]: 50000 });
  await signInApp(ben);
  await lockInSettlement(id);
  // Kept as it was at 500.00, before the split into 50.00 paid and an IOU of 450.00. Undoing both
  // steps joins them into one pending payment of 500.00.
  const whole = (await openTransfers(id))[0]!;
  await transfers.moveToIou(whole, 5000);
  const list = (await fetchSettlements(id)).history[0]!.settlement_transfers!;
  const part = list.find(({ status }) => status === 'paid')!;
  await transfers.undoIou(whole);
  const joined = await transfers.undoPaid(part);
  expect(joined).toMatchObject({ amount: 500, status: 'pending' });

  // Ada still holds the record of 50.00. Confirming it now must not confirm the 500.00 that it was
  // joined into.
  await signInApp(ada);
  expect(transferRefusal(await transfers.markReceived(part).catch((error) => error))).toMatch(/has moved on/);
  await signInApp(ben);
  await transfers.markPaid(joined);
  await signInApp(ada);
  // Here the old record and the joined payment both say paid, so the status alone would not tell
  // them apart; the amounts, 50.00 and 500.00, do.
  expect(await refusal(transfers.markNotPaid(part))).toBe('WV008');
  expect((await fetchSettlements(id)).history[0]!.settlement_transfers).toMatchObject([{ status: 'paid' }]);
});

test('a period isn’t offered to be reopened when an IOU of it stays, also once whoever owes it is back', async () => {
  const { id, people } = await newHouse('Ada', 'Ben');
  const [ada, ben] = people;
  await spend(ada, id, { [ben.id]: 1000 });
  await signInApp(ada);
  const settlementId = await lockInSettlement(id);
  // No step here moves the payment to an IOU by hand. Ben is a member again before the check, and
  // the blocker must outlast his return.
  await moveOut(ben);
  const { data } = await service().from('houses').select('invite_code').eq('id', id).single().throwOnError();
  await ask(ben, 'join_house', { p_code: data.invite_code });
  expect([...(await transfers.fetchIouBlockers(settlementId!)).values()]).toEqual(['WV014']);
  expect((await loadHouseSettle(id, false)).reopenable).toBeNull();
});

test('a trip is settled once it has ended, and made anew with what came later', async () => {
  const { id, people } = await newTrip('Ada', 'Ben');
  const [ada, ben] = people;
  await spend(ada, id, { [ben.id]: 1000 });
  await signInApp(ada);
  expect(await refusal(lockInSettlement(id))).toBe('WT006');
  await expect(recalculateTripSettlement(id)).rejects.toThrow('There is no settle-up to recalculate.');
  await ask(ada, 'end_trip', { p_group: id });
  await lockInSettlement(id);

  await ask(ada, 'reopen_trip', { p_group: id });
  await spend(ben, id, { [ada.id]: 250 });
  await ask(ada, 'end_trip', { p_group: id });
  // The later expense stays outside the settle-up until it is recalculated. Ada is then owed 1000
  // - 250 = 750 cents, one payment of 7.5 over both expenses.
  expect((await loadTripSettle(id)).unsettled).toHaveLength(1);
  await recalculateTripSettlement(id);
  const { current, unsettled, expenseCount } = await loadTripSettle(id);
  expect([current!.settlement_transfers!.map(({ amount }) => amount), unsettled, expenseCount]).toEqual([
    [7.5],
    [],
    2,
  ]);

  // A payment of an older settle-up comes back while a newer one waits: both can be reached.
  const older = await transfers.markReceived(current!.settlement_transfers![0]!);
  await ask(ada, 'reopen_trip', { p_group: id });
  await spend(ada, id, { [ben.id]: 300 });
  await ask(ada, 'end_trip', { p_group: id });
  const newer = await lockInSettlement(id);
  // Taking the confirmation back makes the older payment due again. Its settle-up then shows as
  // open beside the newer one, which stays current unless the older id is asked for.
  await transfers.markNotReceived(older);
  const both = await loadTripSettle(id);
  expect([both.current!.id, both.settlements.map(({ status }) => status)]).toEqual([newer, ['open', 'open']]);
  expect((await loadTripSettle(id, current!.id)).current!.id).toBe(current!.id);
});

test('a PayID is for those who share a house', async () => {
  const { people } = await newHouse('Ada', 'Ben');
  const { people: strangers } = await newHouse('Cleo');
  const [ada, ben] = people;
  await signInApp(ada);
  await saveMyPayId(ada.id, ' 0412 345 678 ');
  expect(await fetchMyPayId(ada.id)).toBe('0412 345 678');
  await signInApp(strangers[0]!);
  // A stranger gets an empty map and no error. Below, a repeated id and a member without a PayID
  // add no entries, and saving a blank one clears it.
  expect(await fetchPayIds([ada.id])).toEqual(new Map());
  await signInApp(ben);
  expect(await fetchPayIds([ada.id, ada.id, ben.id])).toEqual(new Map([[ada.id, '0412 345 678']]));
  await signInApp(ada);
  expect([await saveMyPayId(ada.id, ' '), await fetchMyPayId(ada.id)]).toEqual([null, null]);
});

test('no step is refused or done twice because one answer got lost', async () => {
  const { id, people } = await newHouse('Ada', 'Ben');
  const [ada, ben] = people;
  await spend(ada, id, { [ben.id]: 5000 });
  // Called when a step runs, not when the table is built, so each step gets the transfer as the
  // one before left it.
  const only = async () => (await openTransfers(id))[0]!;
  // Who acts, the step, and the status of the single transfer afterwards; undefined where no
  // settle-up should be open.
  const steps: [TestPerson, () => Promise<unknown>, string | undefined][] = [
    [ben, () => lockInSettlement(id), 'pending'],
    [ben, async () => transfers.moveToIou(await only()), undefined],
    [
      ben,
      async () => transfers.undoIou((await fetchSettlements(id)).history[0]!.settlement_transfers![0]!),
      'pending',
    ],
    [ada, async () => transfers.nudgeTransfer(await only()), 'pending'],
    [ada, async () => reopenSettlement((await only()).settlement_id), undefined],
    [ada, () => lockInSettlement(id), 'pending'],
  ];
  const changed = jest.fn();
  // The settle-up functions report a change after both tries are over, so a repeated request must
  // not add a call.
  const stopListening = onDataChanged(changed);
  const real = globalThis.fetch;
  for (const [person, step, status] of steps) {
    await signInApp(person);
    let lost = 0;
    jest.spyOn(globalThis, 'fetch').mockImplementation(async (input, init) => {
      // The request reaches the backend before its answer is thrown away, so the second try meets
      // work that is already done.
      const answer = await real(input, init);
      const isStep = /rpc\/(cut|move|end|nudge|reopen)_/.test(String(input));
      if (isStep && lost++ === 0) throw new TypeError('Failed to fetch');
      return answer;
    });
    await step();
    jest.restoreAllMocks();
    // Two requests: the one whose answer got lost and a single repeat.
    expect(lost).toBe(2);
    const { open } = await fetchSettlements(id, 0);
    expect(open?.settlement_transfers?.map((transfer) => transfer.status)).toEqual(status && [status]);
  }
  stopListening();
  // Other screens hear of each step but the reminder.
  expect(changed).toHaveBeenCalledTimes(steps.length - 1);
});
