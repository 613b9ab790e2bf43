/*
 * Checks that the home page shows the right balance and leads on to what lies behind it, once for
 * somebody in a house and once for somebody without. Data is written through the backend before or
 * beside the open page, and the screen is then compared with it. Amounts given to spend are in
 * cents, while personal entries are in dollars.
 */
import { randomBytes } from 'node:crypto';
import { ask, spend, today } from '../local/household';
import { newPerson } from '../local/testing';
import { comesToRest } from './at-rest';
import { journey } from './harness';
import { housemates } from './housemates';

journey('from the balance at home to an expense that is deleted and brought back', async ({ person }) => {
  const { house, people } = await housemates('Ada', 'Ben');
  const [ada, ben] = people;
  // Ada pays both expenses and Ben's half of each is $10.00, so her balance is +$20.00.
  const half = { [ada.id]: 1000, [ben.id]: 1000 };
  const milk = await spend(ada, house, half, { description: 'Milk' });
  await spend(ada, house, half, { description: 'Taxi', expense_date: today(-1) });
  // Sent by Ben's client as a pending proposal: Milk stays in the balance while Ada is asked to
  // review it.
  await ben.client
    .from('expense_edits')
    .insert({
      expense_id: milk,
      edited_by: ben.id,
      status: 'pending',
      proposal: { delete: true },
    })
    .throwOnError();

  const { page, signIn } = await person(ada);
  await signIn();
  const button = (name: string | RegExp) => page.getByRole('button', { name });
  const figure = (text: string) => page.getByRole('img', { name: text, exact: true });
  await figure('+$20.00').waitFor();
  await button('Ben wants to delete “Milk”. Review').waitFor();
  await button('House balance. Opens Activity').click();

  await page.getByText('2 expenses').waitFor();
  await page.getByLabel('Search expenses').fill('taxi');
  await button(/^Milk/).waitFor({ state: 'detached' });
  await button('Select').click();
  await page.getByRole('checkbox', { name: /^Taxi/ }).press('Space');
  await button('Delete 1 expense').click();
  await page.getByText('$10.00 comes off each person’s share.').waitFor();
  // “Delete” also matches “Delete 1 expense”, so the last match is taken, the one that confirms.
  await button('Delete').last().click();
  // The search for taxi is still on, and its only result has just gone.
  await page.getByText('No matches').waitFor();
  await button(/Expense deleted/).click();
  await button(/^Taxi/).waitFor();
  await page.getByRole('tab', { name: 'Home' }).click();
  // Without Taxi it would be +$10.00, so this shows that the expense counts again.
  await figure('+$20.00').waitFor();
  // A page that nobody touches must not keep the phone drawing: that empties its battery.
  await comesToRest(page);
});

journey('without a house the page is about friends', async ({ person }) => {
  const ada = await newPerson('Ada Lane');
  // Journeys may share a backend, so a random name avoids a clash with another run's.
  await ask(ada, 'set_username', { p_username: `u${randomBytes(6).toString('hex')}` });
  // Marks the set-up as done and a house as optional, so that signing in leads to the home page.
  await ada.client
    .from('profiles')
    .update({ onboarding_seen: true, house_optional: true })
    .eq('id', ada.id)
    .throwOnError();
  const { page, signIn } = await person(ada);
  await signIn();
  await page.getByRole('button', { name: 'Add a friend' }).waitFor();
  await page.getByText('No money moving yet').waitFor();

  const { data: friend } = await ada.client
    .from('personal_friends')
    .insert({ owner_id: ada.id, name: 'Cy Moss' })
    .select()
    .single()
    .throwOnError();
  // The row was added behind the page's back, so the page has to be told to fetch again.
  await page.getByRole('button', { name: 'Refresh' }).click();
  await page.getByText('All square').waitFor();

  await ada.client
    .from('personal_entries')
    .insert({ owner_id: ada.id, friend_id: friend.id, kind: 'i_owe', amount: 8.5, occurred_on: today() })
    .throwOnError();
  await page.getByRole('button', { name: 'Refresh' }).click();
  // The sign is a true minus, not a hyphen; the name must be written with the same character.
  await page.getByRole('img', { name: '−$8.50' }).waitFor();
  await page.getByRole('img', { name: 'You owe 1 person' }).waitFor();
  await page.getByText('You borrowed').click();
  await page.waitForURL(`**/friend/${friend.id}`);
});
