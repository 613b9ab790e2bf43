import { randomUUID } from 'node:crypto';
import { fetchGroup } from '@/core/groups/groups';
import { fetchNotifications, fetchUnreadCount } from '@/core/inbox/notifications';
import { fetchPaymentsToCheck } from '@/core/payments/transfer-data';
import { fetchFriendProfiles, fetchFriendships } from '@/core/people/friendships';
import { signInApp } from '@/core/testing';
import { fetchExpense, fetchExpenseHistory } from '@/expense-detail/expense-data';
import { fetchDirectLedgerPage } from '@/friends/ledger/direct-ledger-data';
import { fetchLedgerInvites, fetchLedgerSummary, fetchPersonalLedger } from '@/friends/ledger/ledger-data';
import { loadHomeData } from '@/home/home-data';
import { fetchSettlements } from '@/settle/settlements/settlement-data';
import { fetchTripPage } from '@/trips/page/trip-page-data';
import {
  ask,
  mark,
  newHouse,
  settle,
  settlements,
  spend,
  today,
  travelTogether,
} from '../../local/household';
import { newPerson, service, type TestPerson } from '../../local/testing';

type Step = <T>(name: string, deed: () => PromiseLike<T>) => Promise<T>;

/** What people do with the app and what its main pages read, from moving in to deleting the account. */
export async function liveWithHovi(step: Step): Promise<void> {
  const { id: house, people } = await step('moving in', () => newHouse('Ada', 'Ben', 'Cleo'));
  const [ada, ben, cleo] = people;
  await signInApp(ada);
  for (const { id, client } of people)
    await client
      .rpc('register_push_token', { p_token: `phone of ${id}`, p_platform: 'android' })
      .throwOnError();
  const tell = (person: TestPerson) => person.client.functions.invoke('push', { body: { drain: true } });
  const shares = { [ada.id]: 1000, [ben.id]: 1000, [cleo.id]: 1000 };

  const expense = await step('an expense', () => spend(ada, house, shares));
  await step('its news', () => tell(ada));
  const photo = new Blob(['photo'], { type: 'image/jpeg' });
  await step('a photo', () =>
    cleo.client.storage.from('receipts').upload(`${house}/${randomUUID()}.jpg`, photo),
  );
  const comment = { house_id: house, expense_id: expense, author_id: ben.id, body: 'Thanks' };
  await step('a comment', () => ben.client.from('expense_comments').insert(comment).throwOnError());
  const change = { p_expense: expense, p_proposal: { patch: { description: 'Tea' } } };
  await step('a change', () => ask(ada, 'apply_expense_change', change));
  await step('news of the change', () => tell(ada));
  await step('an expense’s page', () => Promise.all([fetchExpense(expense), fetchExpenseHistory(expense)]));
  await step('Home', async () => loadHomeData(await fetchGroup(house), ada.id));
  await step('payments to check', () => fetchPaymentsToCheck());
  await step('the inbox', () => Promise.all([fetchNotifications(), fetchUnreadCount()]));

  await step('settling up', () => settle(ada, house));
  const [settlement] = await settlements(ada, house);
  const bens = settlement!.settlement_transfers.find(({ from_user }) => from_user === ben.id)!;
  await step('a payment', () => mark(ben, bens, 'paid'));
  await step('the payments', () => fetchSettlements(house));

  const dan = await newPerson('Dan');
  await step('a search', () => ask(dan, 'search_profiles', { p_prefix: 'ada' }));
  await step('a friend request', () => ask(dan, 'send_friend_request', { p_user: ada.id }));
  await step('an invitation to a ledger', () => ask(dan, 'add_friend_by_account', { p_user: ada.id }));
  const friend = await step('a ledger', () => ask<string>(ada, 'link_housemate', { p_user: ben.id }));
  const iou = { owner_id: ada.id, friend_id: friend, kind: 'they_owe', amount: 5, occurred_on: today() };
  await step('an IOU', () => ada.client.from('personal_entries').insert(iou).throwOnError());
  const bill = {
    p_split: null,
    p_description: 'Pizza',
    p_total: 5,
    p_spent_on: today(),
    p_paid_by: null,
    p_mode: 'exact',
    p_shares: [{ friend_id: friend, amount: 5 }],
  };
  await step('a bill with a friend', () => ask(ada, 'save_personal_split', bill));
  await step('the Friends tab', () =>
    Promise.all([
      fetchLedgerInvites(),
      fetchPersonalLedger(),
      fetchLedgerSummary(),
      fetchFriendships(),
      fetchFriendProfiles(ada.id),
    ]),
  );
  await step('a friend’s page', () => fetchDirectLedgerPage(friend, null));

  const trip = await step('a trip', () => travelTogether(people));
  await step('an invitation', () => ask(ada, 'invite_user_to_group', { p_group: trip, p_user: dan.id }));
  await step('an expense of the trip', () => spend(ben, trip, shares));
  await step('the trip’s page', () => fetchTripPage(trip, ada.id));

  await step('leaving with money to come', () => ask(ada, 'leave_house', { p_house: house }));
  // The app's way goes on telling of it after its answer, sometimes within the step.
  await step('deleting the account', () =>
    service().rpc('svc_delete_account', { p_user: cleo.id }).throwOnError(),
  );
}
