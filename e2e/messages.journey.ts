/*
 * Follows messages from the one who writes them to the one who reads them: an alert and its
 * reaction, comments on an expense, an announcement to everyone and notices under the tabs. In the
 * first journey Ada and Ben have a page each, and a step on one page waits for its outcome before
 * the other page goes to look. The second puts its notices straight into the database and has one
 * person read and dismiss them.
 */
import { spend, today } from '../local/household';
import { service } from '../local/testing';
import { apartFromOthers, journey } from './harness';
import { housemates } from './housemates';

// An announcement goes to everyone, and the notices below name no house, so people in other
// journeys could come across them.
apartFromOthers();

journey('housemates tell each other things, and the maker tells everybody', async ({ person }) => {
  const { house, people } = await housemates('Ada', 'Ben');
  const [adaAccount, benAccount] = [people[0], people[1]];
  // Shares are in cents, so this is an expense of $20.00; its id opens the same page for both
  // later on.
  const expense = await spend(adaAccount, house, { [adaAccount.id]: 1000, [benAccount.id]: 1000 });
  // Ada needs this for the announcement further down, and it is in place before she signs in.
  await service().from('app_admins').insert({ user_id: adaAccount.id }).throwOnError();
  const [ada, ben] = await Promise.all([person(adaAccount), person(benAccount)]);
  await Promise.all([ada.signIn(), ben.signIn()]);

  await ada.open('/alerts');
  await ada.page.getByRole('button', { name: 'Send an alert' }).click();
  await ada.page.getByLabel('Alert', { exact: true }).fill('Water is off tomorrow');
  await ada.page.getByRole('button', { name: 'Send alert' }).click();
  await ada.page.getByRole('button', { name: /^Water is off tomorrow/ }).waitFor();

  await ben.open('/');
  await ben.page.getByRole('button', { name: 'Alert from Ada, unread' }).click();
  await ben.page.getByRole('button', { name: 'Close', exact: true }).click();
  // Without exact, the name would also match "Alert from Ada, unread", and the step would pass
  // though the alert had not been marked as read.
  await ben.page.getByRole('button', { name: 'Alert from Ada', exact: true }).click();
  await ben.page.getByRole('button', { name: /Double tap to react/ }).click();
  await ben.page.getByRole('button', { name: 'React ✅' }).click();
  await ben.page.getByRole('button', { name: /reacted ✅/ }).waitFor();

  await ben.open(`/expense-view/${expense}`);
  await ben.page.getByPlaceholder('Add a comment…').fill('Did you keep the receipt?');
  await ben.page.getByRole('button', { name: 'Post comment' }).click();
  await ben.page.getByRole('button', { name: 'Options for Ben’s message' }).waitFor();

  await ben.page.setViewportSize({ width: 360, height: 640 });
  // Only Ben's context loses the network; Ada's page is in another one.
  await ben.page.context().setOffline(true);
  await ben.page.getByPlaceholder('Add a comment…').fill('It may be on the fridge.');
  await ben.page.getByRole('button', { name: 'Post comment' }).click();
  await ben.page.waitForFunction(() => {
    const says = [...document.querySelectorAll('[aria-live]')];
    const toast = says.find(({ textContent }) => textContent.startsWith('Couldn’t send that comment.'));
    const field = document.activeElement!.getBoundingClientRect();
    // Tops and bottoms are measured downwards, so the message has to end above the field that has
    // the focus. Until the toast is there the result is undefined, and the wait goes on.
    return toast && toast.getBoundingClientRect().bottom < field.top;
  });
  await ben.page.context().setOffline(false);

  await ada.open(`/expense-view/${expense}`);
  await ada.page.getByText('Did you keep the receipt?').waitFor();

  await ada.open('/announce');
  await ada.page.getByLabel('Title').fill('Hovi rests tonight');
  await ada.page.getByLabel('Message').fill('For five minutes at two in the morning.');
  await ada.page.getByRole('button', { name: 'Send', exact: true }).click();
  await ada.page.getByRole('heading', { name: 'Send to everyone?' }).waitFor();
  // The page and the question both have a button called Send. Waiting for the heading first makes
  // sure that the last one is the one that confirms.
  await ada.page.getByRole('button', { name: 'Send', exact: true }).last().click();

  // Leaving the page shows that the sending is over; Ben's inbox is opened only then.
  await ada.page.waitForURL(({ pathname }) => pathname !== '/announce');
  await ben.open('/inbox');
  await ben.page.getByRole('button', { name: /^Hovi rests tonight, unread/ }).click();
  await ben.page.getByText('For five minutes at two in the morning.').last().waitFor();
});

journey('A word from the maker shows under the tabs until it is dismissed', async ({ person }) => {
  await service()
    .from('service_notices')
    .insert([
      { title: 'Payments are slow', message: 'The bank is busy today.', starts_at: new Date() },
      { title: 'New here?', message: 'Take a tour.', starts_at: today(-1) },
    ])
    .throwOnError();
  const { people } = await housemates('Finn');
  const { page, open, signIn } = await person(people[0]);
  await signIn();
  await page.getByText('Payments are slow').waitFor();
  await page.getByRole('button', { name: 'Dismiss notice' }).click();
  await page.getByText('New here?').waitFor();
  await open('/');
  await page.getByText('New here?').waitFor();
  // A count doesn't wait, so the older notice has to be there first. The page was opened anew, so
  // the dismissal has to outlast a load.
  expect(await page.getByText('Payments are slow').count()).toBe(0);
});
