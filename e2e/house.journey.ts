/*
 * Takes houses through their changes of people: an admin who leaves, a spot claimed by code, an
 * invitation by e-mail and one taken back. Every person acts on a phone of their own, and a change
 * made on one is looked for on another, which shows that it was stored and not just drawn. Moving
 * is a grave step here, so whoever already has a house types a confirming word before leaving it.
 */
import type { Page } from 'playwright-core';
import { journey, type Person } from './harness';
import { housemates } from './housemates';
import { showInLargeLetters } from './small-phone';

/**
 * Takes the last match, since a sheet can repeat a name that the page beneath it also has. With
 * only one match it makes no difference.
 */
const press = (page: Page, name: string | RegExp) =>
  page
    .getByRole('button', { name, exact: typeof name === 'string' })
    .last()
    .click();
const reads = (page: Page, name: string | RegExp) =>
  page
    .getByRole('heading', { name, exact: typeof name === 'string' })
    .last()
    .waitFor();

/** Types the word that a grave step asks for. */
async function confirmTyped(page: Page, action: string): Promise<void> {
  const field = page.getByRole('textbox').last();
  // The field shows the wanted word as its placeholder, so the word is read from there and typed
  // back.
  await field.fill((await field.getAttribute('placeholder'))!);
  await press(page, action);
}

/**
 * Goes into the member list and back, which proves that the house page works for somebody who has
 * just moved in.
 */
async function openHouse(person: Person): Promise<void> {
  await person.open('/house');
  await press(person.page, /^Members, /);
  await reads(person.page, 'Members');
  await person.page.goBack();
}

journey(
  'A house gets its note, its place and its rule, and its only admin hands it on',
  async ({ person }) => {
    const { people } = await housemates('Ada', 'Ben');
    const ada = await person(people[0]);
    await ada.signIn();
    await ada.open('/house');
    const { page } = ada;

    await press(page, 'Pin a note for the house');
    await page.getByRole('textbox', { name: 'Note' }).fill('Bins on Monday');
    await press(page, 'Save');
    await page.getByText('Bins on Monday', { exact: true }).filter({ visible: true }).first().waitFor();
    await page.getByText(/^Edited by Ada · /).waitFor();

    await press(page, /^Name & address/);
    await page.getByLabel('House name').fill('The Mill');
    await page.getByLabel('Search address').fill('7 Banksia Newtown');
    await press(page, /^7 Banksia Street/);
    await press(page, 'Save');
    await reads(page, 'The Mill');
    await page.getByText('Newtown', { exact: true }).waitFor();

    await press(page, /^Editing others’ expenses/);
    await page.getByRole('radio', { name: /^Anyone/ }).click();
    await page.getByText('Editing others’ expenses: Anyone').waitFor();

    await press(page, 'Leave this house');
    // Ada is the only admin, so she has to name a successor before the question about leaving
    // appears.
    await press(page, 'Make Ben the admin');
    await reads(page, 'Leave The Mill?');
    await confirmTyped(page, 'Leave house');
    // Has to come before the next wait. While no tabs are drawn, the House tab counts as detached,
    // and that check would pass too early.
    await page.getByRole('tab', { name: 'Home' }).waitFor();
    await page.getByRole('tab', { name: 'House' }).waitFor({ state: 'detached' });

    const ben = await person(people[1]);
    await ben.signIn();
    await ben.open('/house');
    // Ada is gone by now: the note and the address belong to the house and must outlive her
    // membership.
    await ben.page.getByText('Bins on Monday', { exact: true }).filter({ visible: true }).first().waitFor();
    await ben.page.getByText('7 Banksia Street, Newtown NSW 2042').waitFor();
  },
);

journey(
  'A spot is claimed with its code, and an invitation by e-mail moves somebody in',
  async ({ person }) => {
    const { people } = await housemates('Ada');
    const ada = await person(people[0]);
    await ada.signIn();
    await ada.open('/house');
    await press(ada.page, /^Invite housemates/);
    await press(ada.page, 'Someone not on Hovi');
    await ada.page.getByLabel('Their name').fill('Zoe');
    await press(ada.page, 'Add');
    await ada.page.getByLabel('Their name').waitFor({ state: 'detached' });
    // Two ways back at once are taken for a double press; a person is slower.
    await ada.page.waitForTimeout(150);
    await press(ada.page, 'Close');
    // Two already, because the spot kept for Zoe counts as a member before anyone claims it.
    await press(ada.page, /^Members, 2/);
    await press(ada.page, 'Zoe');
    await press(ada.page, 'Invite them to claim this spot');
    const code = (await ada.page
      .getByText(/^[0-9A-Z]{8}$/)
      .filter({ visible: true })
      .first()
      .textContent())!;

    // Zoe Lee and Kim share another house, so each of them has to leave it to move in.
    const { people: others } = await housemates('Zoe Lee', 'Kim');
    const zoe = await person(others[0]!);
    await zoe.signIn();
    // The code goes into the link in lower case and must still find the spot.
    await zoe.open(`/claim-spot?code=${code.toLowerCase()}`);
    await reads(zoe.page, /^Claim Zoe’s spot in /);
    await press(zoe.page, /^Leave .* and claim$/);
    await confirmTyped(zoe.page, 'Leave and claim');
    await zoe.page.getByRole('tab', { name: 'House' }).waitFor();
    await zoe.open('/housemates');
    // Ada and Zoe: claiming fills the waiting spot. A count of 3 would mean that Zoe was added
    // beside it.
    await zoe.page.getByText('In the house · 2').waitFor();

    await zoe.open('/add-housemates');
    // The invitation has to go to the address of Kim's account, as Kim finds it after signing in
    // with that.
    await zoe.page.getByLabel('Email address').fill(others[1]!.email);
    await press(zoe.page, 'Add to invite list');
    await press(zoe.page, 'Send invite');
    await reads(zoe.page, '1 invite sent');

    const kim = await person(others[1]!);
    await kim.signIn();
    await kim.open('/house-invites');
    await press(kim.page, 'Accept & move');
    await confirmTyped(kim.page, 'Leave and move');
    await kim.page.getByRole('tab', { name: 'House' }).waitFor();
    await openHouse(kim);
    await ada.open('/housemates');
    // Ada, Zoe and Kim, seen from Ada's phone after a fresh load.
    await ada.page.getByText('In the house · 3').waitFor();
  },
);

journey('on a small phone in large letters, an invitation can be taken back', async ({ person }) => {
  const { people } = await housemates('Ada');
  const { page, open, signIn } = await person(people[0]);
  await signIn();
  await open('/add-housemates');
  // A long address on purpose, as it could push the cancel button out of the row.
  await page.getByLabel('Email address').fill('christopher.longname@example.com');
  await press(page, 'Add to invite list');
  await press(page, 'Send invite');
  await reads(page, '1 invite sent');
  await showInLargeLetters(page);
  await open('/housemates');
  const cancel = page.getByRole('button', { name: /^Cancel the invite to christopher/ });
  // boundingBox gives null for an element that isn't visible, and the journey then fails here.
  const { x, width } = (await cancel.boundingBox())!;
  // The right edge may lie at 320 at most: a button that starts at 272 and is 48 wide just passes.
  // A click alone would not show this, as Playwright scrolls to its target first.
  expect(x + width).toBeLessThanOrEqual(320);
  await cancel.click();
  await page.getByRole('button', { name: 'Undo' }).waitFor();
});
