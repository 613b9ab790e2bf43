/*
 * Plays new arrivals setting up a profile, making a house and getting into one by code or by link,
 * with a browser phone for each person. A code read from one person's screen is what the next one
 * types or opens, so the steps of a journey depend on their order. The second journey prepares its
 * seats and debts through backend calls and leaves the joining to the screens. Waiting for a
 * heading or text is also the check: if it never shows, the wait times out and the journey fails.
 */
import type { Page } from 'playwright-core';
import { ask, spend } from '../local/household';
import { journey } from './harness';
import { housemates } from './housemates';
import { seenAboveKeyboard, showInLargeLetters } from './small-phone';

/**
 * A string must match the whole button name, case included, while a RegExp matches by its own
 * pattern. The click refuses to choose between several matches, so a name has to be unique on the
 * screen.
 */
const press = (page: Page, name: string | RegExp) =>
  page.getByRole('button', { name, exact: typeof name === 'string' }).click();
const reads = (page: Page, name: string | RegExp) => page.getByRole('heading', { name }).waitFor();
const atHome = (page: Page) => page.getByRole('tab', { name: 'Home' }).waitFor();

async function pickYear(page: Page, year: string): Promise<void> {
  await press(page, /Pick a year/);
  await page.getByRole('combobox', { name: 'In Australia since' }).selectOption(year);
  await press(page, 'Done');
}

async function pickAddress(page: Page, text: string): Promise<void> {
  await press(page, /Search your address/);
  const sheet = page.getByRole('dialog', { name: 'Your address' });
  await sheet.getByRole('textbox').fill(text);
  // Several suggestions may contain the text, and a click on more than one match would fail, hence
  // the first. The text goes into the pattern unescaped, so pass plain words.
  await sheet
    .getByRole('button', { name: new RegExp(text, 'i') })
    .first()
    .click();
  // Callers press a button of the page beneath next, so the sheet has to be gone by then.
  await sheet.waitFor({ state: 'hidden' });
}

journey('A newcomer makes a house, and a housemate joins it by its code', async ({ person }) => {
  const freya = await person('Freya Lindqvist');
  await freya.signIn();
  await reads(freya.page, 'Your profile.');
  await freya.page.getByRole('textbox', { name: 'Username' }).fill('Freya_L');
  await freya.page.getByText('@freya_l is free').waitFor();
  await pickYear(freya.page, '2019');
  await pickAddress(freya.page, 'Wattle');
  await press(freya.page, 'Continue');
  await reads(freya.page, 'Welcome, Freya.');
  // The way on without a house is in sight on a small phone, too.
  await freya.page.setViewportSize({ width: 360, height: 640 });
  // The function below runs inside the page and needs the element itself, which a locator can't
  // give it.
  const justMe = await freya.page.getByRole('button', { name: /Just me for now/ }).elementHandle();
  await freya.page.waitForFunction((link) => link!.getBoundingClientRect().bottom <= innerHeight, justMe);
  await press(freya.page, /^Use Wattle St/i);
  // Its lowest edge, close to the link that ends the setup, is still its own.
  await freya.page.getByRole('button', { name: 'Continue' }).click({ position: { x: 60, y: 54 } });
  await press(freya.page, 'One fewer');
  await press(freya.page, 'Build my Hovi');
  await reads(freya.page, 'Get your housemates in.');
  await freya.page.getByText('2 SEATS WAITING').waitFor();
  // The label spells the code with spaces between its characters: “House code A 1 B” would become
  // “A1B”.
  const spelled = await freya.page.getByLabel(/^House code/).getAttribute('aria-label');
  const code = spelled!.replace('House code', '').replaceAll(' ', '');
  await press(freya.page, 'Continue');
  await reads(freya.page, 'Know when you get paid.');
  await press(freya.page, 'Continue');
  await atHome(freya.page);
  await freya.open('/housemates');
  await press(freya.page, /^Seat 3/);
  await press(freya.page, 'Invite them to claim this spot');
  const seat = freya.page.getByRole('dialog', { name: 'Seat 3’s code' });
  // The same text may also stand in hidden elements, so only a visible one is read.
  const seatCode = (await seat
    .getByText(/^[0-9A-Z]{8}$/)
    .filter({ visible: true })
    .first()
    .textContent())!;

  const otto = await person('Otto');
  await press(otto.page, 'Use invite code');
  // signIn would load the sign-in page afresh; Otto goes on from where “Use invite code” led him.
  await otto.continueWithGoogle();
  await reads(otto.page, 'Your profile.');
  // Who joins a house needs no address.
  await pickYear(otto.page, '2024');
  await press(otto.page, 'Continue');
  const field = otto.page.getByRole('textbox', { name: 'House code' });
  // The seat's code is only looked at. Going back leaves the seat unclaimed, which is why two
  // seats still wait when the house code is entered.
  await field.fill(seatCode);
  await reads(otto.page, /^Claim Seat 3/);
  await otto.page.goBack();
  // Lower case on purpose: the code has to work however it is typed.
  await field.fill(code.toLowerCase());
  await otto.page.getByText(/1 in, 2 seats waiting/).waitFor();
  await press(otto.page, /^Join Wattle St/i);
  await reads(otto.page, 'Know when you get paid.');
  await press(otto.page, 'Continue');
  await atHome(otto.page);
  await otto.open('/invite');
  await otto.page.getByText(code).filter({ visible: true }).first().waitFor();
});

journey('A link waits for its guest; who lives elsewhere moves out first', async ({ person }) => {
  const { house, people } = await housemates('Ada', 'Ben');
  const addSpot = (p_name: string) =>
    ask<{ id: string }>(people[0], 'add_placeholder_member', { p_group: house, p_name });
  await addSpot('Mum');
  const seat = await addSpot('Seat 3');
  // The whole amount falls on Seat 3. It is in cents, so 1000 is the $10.00 that Kim is told the
  // seat owes.
  await spend(people[0], house, { [seat.id]: 1000 });
  const ada = await person(people[0]);
  await ada.signIn();
  await ada.open('/invite');
  await ada.page.getByText(/For settled seats and Mum, send the code of their own spot/).waitFor();
  await press(ada.page, 'Copy');
  const code = (await ada.page
    .getByText(/^[0-9A-F]{6}$/)
    .filter({ visible: true })
    .first()
    .textContent())!;

  const kim = await person('Kim');
  // Opened before signing in. signIn then loads another page, so the invitation has to outlast
  // that and the profile step to reach “Join this house?”.
  await kim.open(`/join/${code}`);
  await reads(kim.page, 'Shared house money, sorted.');
  await kim.signIn();
  await pickYear(kim.page, '2020');
  await press(kim.page, 'Continue');
  await reads(kim.page, 'Join this house?');
  await kim.page.getByText(/^The seat that waits for you owes \$10\.00 /).waitFor();
  await press(kim.page, /^Join /);
  await press(kim.page, 'Continue');
  await atHome(kim.page);

  // A separate call gives Lee a house of his own, so joining means leaving it first.
  const { people: others } = await housemates('Lee');
  const lee = await person(others[0]!);
  await lee.signIn();
  await lee.open(`/join/${code}`);
  await press(lee.page, /^Leave .* and join$/);
  // Backing out must change nothing: the same offer is pressed again right after.
  await press(lee.page, 'Stay');
  await press(lee.page, /^Leave .* and join$/);
  const name = lee.page.getByRole('textbox');
  // The placeholder holds the word to be typed, so the journey needn't know it.
  await name.fill((await name.getAttribute('placeholder'))!);
  await press(lee.page, 'Leave and join');
  await reads(lee.page, /^Welcome to /);
  await press(lee.page, 'Take me home');
  await atHome(lee.page);
});

journey(
  'on a small phone in large letters, the name of a new house shows while it is typed',
  async ({ person }) => {
    const { page, signIn } = await person('Ida');
    await showInLargeLetters(page);
    await signIn();
    await pickYear(page, '2020');
    await pickAddress(page, 'Banksia');
    await press(page, 'Continue');
    const nickname = page.getByLabel('House nickname');
    await nickname.click();
    await seenAboveKeyboard(page, nickname);
  },
);
