import { spend } from '../local/household';
import type { TestPerson } from '../local/testing';
import { journey, type Person } from './harness';
import { housemates } from './housemates';

/** The local day in Sydney, where the phones of these journeys are. */
const day = (days = 0) =>
  new Intl.DateTimeFormat('sv', { timeZone: 'Australia/Sydney' }).format(Date.now() + days * 86_400_000);

/** Two people who share a power bill of the last ten days by days at home. */
async function sharers() {
  const { house, people } = await housemates('Ada', 'Ben');
  const [ada, ben] = people;
  const period = { service_period_start: day(-9), service_period_end: day() };
  const bill = await spend(
    ada,
    house,
    { [ada.id]: 5000, [ben.id]: 5000 },
    { description: 'Power', split_mode: 'prorated', ...period },
  );
  const shareOf = async ({ id }: TestPerson) => {
    const splits = ada.client.from('expense_splits').select('amount').eq('expense_id', bill);
    return (await splits.eq('user_id', id).single().throwOnError()).data.amount;
  };
  return { ada, shareOf };
}

async function openPresence(phone: Person) {
  await phone.signIn();
  await phone.open('/presence');
  const { page } = phone;
  return {
    page,
    press: (name: string) => page.getByRole('button', { name, exact: true }).click(),
    reads: (words: string) =>
      page.getByText(words, { exact: true }).filter({ visible: true }).first().waitFor(),
  };
}

journey('time away moves the shares of a bill, and comes off again', async ({ person }) => {
  const { ada, shareOf } = await sharers();
  const { page, press, reads } = await openPresence(await person(ada));
  await reads('Everyone’s been home');
  await press('Log 1 day away');
  await reads('This changes 1 bill (Power).');
  await reads('Your share');
  await press('Update');
  await page.getByRole('dialog').waitFor({ state: 'detached' });
  // Nine of the nineteen days that somebody was home.
  expect(await shareOf(ada)).toBe(47.37);

  await press('Edit 1 day absence for Ada');
  await press('Delete absence');
  await reads('Delete this absence?');
  await press('Delete');
  await reads('This changes 1 bill (Power).');
  await press('Not now');
  await reads('Everyone’s been home');
  expect(await shareOf(ada)).toBe(47.37);
});

journey('away without a return date, back again, and not after all', async ({ person }) => {
  const { people } = await housemates('Ada', 'Ben');
  const { page, press, reads } = await openPresence(await person(people[1]));
  const unsure = page.getByRole('switch', { name: 'Not sure when I’m back' });
  await unsure.click();
  // On a slow network the button works on for a while after the form has begun anew.
  await page.route('**/rest/v1/**', async (route) => {
    await new Promise((resolve) => setTimeout(resolve, 700));
    await route.continue();
  });
  await press('Log absence');
  await reads('Saved · you’re away');
  await page.getByText(/^From .* 1 day so far$/).waitFor();
  // The form begins anew, and so does its button, which had the focus.
  await page.waitForFunction(() => document.activeElement?.ariaLabel === 'Log 1 day away');
  await page.unrouteAll({ behavior: 'wait' });

  await unsure.click();
  await press('Log absence');
  await reads('You’re already away');
  await press('OK');

  await press('I’m back');
  await page.getByText(/^You’re back · away until/).waitFor();
  await press('Undo');
  await reads('Back to not sure yet');
  await press('Edit ongoing absence for Ben');
  await reads('Edit absence');
  await page.getByRole('switch', { name: 'Not sure when I’m back' }).last().click();
  await press('Save changes');
  await page.getByRole('button', { name: 'Edit 1 day absence for Ben' }).waitFor();
});
