import type { Page } from 'playwright-core';
import { newHouse } from '../local/household';
import { newPerson, service, type TestPerson } from '../local/testing';
import { comesToRest } from './at-rest';
import { journey } from './harness';
import { housemates } from './housemates';

/** An account that has been through the first run; what it lacks is given. */
async function settled(name: string, lacks: object = {}): Promise<TestPerson> {
  const person = await newPerson(name);
  const done = { username_chosen: true, onboarding_seen: true, house_optional: true, ...lacks };
  await service().from('profiles').update(done).eq('id', person.id).throwOnError();
  return person;
}

const labels = (page: Page) => page.getByRole('tab').evaluateAll((tabs) => tabs.map((tab) => tab.ariaLabel));
const at = (page: Page, route: string) => page.waitForURL(({ pathname }) => pathname === route);

journey('The gate leads everybody to the right first screen', async ({ person }) => {
  const stranger = await person('Stranger');
  await stranger.open('/housemates');
  await at(stranger.page, '/welcome');

  const newcomer = await person('Newcomer');
  await newcomer.signIn();
  await at(newcomer.page, '/new-account');

  const homeless = await person(await settled('Nell', { house_optional: false }));
  await homeless.signIn();
  await at(homeless.page, '/onboarding');

  const free = await person(await settled('Finn'));
  await free.signIn();
  await at(free.page, '/');
  expect(await labels(free.page)).toEqual(['Hovi', 'Home', 'Ledger', 'Settings', 'Inbox']);
  await free.open('/activity');
  await at(free.page, '/');

  const hana = (await newHouse('Hana')).people[0];
  await service().from('profiles').update({ username_chosen: true }).eq('id', hana.id).throwOnError();
  const housemate = await person(hana);
  await housemate.signIn();
  await at(housemate.page, '/app-tour');
  await service().from('profiles').update({ onboarding_seen: true }).eq('id', hana.id).throwOnError();
  await housemate.open('/');
  await housemate.page.getByRole('tab', { name: 'Activity' }).waitFor();
  expect(await labels(housemate.page)).toHaveLength(7);
});

journey('Tabs follow a press, a swipe, a link and the back button', async ({ person }) => {
  const { page, open, signIn } = await person(await settled('Finn'));
  await signIn();
  const chosen = () => page.getByRole('tab', { selected: true }).getAttribute('aria-label');
  // The space behind a tab's word is still its own.
  const ledger = page.getByRole('tab', { name: 'Ledger' });
  const { width } = (await ledger.boundingBox())!;
  await ledger.tap({ position: { x: width - 3, y: 12 } });
  await at(page, '/friends');
  // Nobody swipes a page that is still sliding in.
  await comesToRest(page);

  const finger = await page.context().newCDPSession(page);
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: { x: number; y: number }[]) =>
    finger.send('Input.dispatchTouchEvent', { type, touchPoints });
  await touch('touchStart', { x: 350, y: 600 });
  for (let x = 320; x >= 60; x -= 30) {
    await touch('touchMove', { x, y: 602 });
    // The page follows the finger: a busy browser would make one step of all.
    await page.evaluate(() => new Promise(requestAnimationFrame));
  }
  await touch('touchEnd');
  await at(page, '/settings');
  expect(await chosen()).toBe('Settings');

  await page.goBack();
  await page.getByRole('tab', { name: 'Home', selected: true }).waitFor();
  await open('/talk');
  await page.getByRole('tab', { name: 'Inbox', selected: true }).waitFor();
});

journey('The keyboard reaches every tab, and goes on where it was after a page', async ({ person }) => {
  const { people } = await housemates('Ada', 'Ben');
  const { page, signIn } = await person(people[0]);
  await signIn();
  await page.setViewportSize({ width: 360, height: 640 });
  for (const name of ['Inbox', 'Home']) {
    const tab = page.getByRole('tab', { name });
    await tab.focus();
    await page.waitForFunction((label) => {
      const { left, right } = [...document.querySelectorAll('[role=tab]')]
        .find((each) => each.ariaLabel?.startsWith(label))!
        .getBoundingClientRect();
      return left >= 0 && right <= window.innerWidth;
    }, name);
    await page.keyboard.press('Enter');
    await page.getByRole('tab', { name, selected: true }).waitFor();
  }
  await page.getByRole('button', { name: 'Members' }).press('Enter');
  await at(page, '/housemates');
  await page.waitForFunction(() => document.activeElement?.matches('main[aria-label=Members]'));
  await page.getByRole('button', { name: 'Go back' }).press('Enter');
  await at(page, '/');
  await page.waitForFunction(() => document.activeElement?.matches('[role=button][aria-label=Members]'));
});

journey('A sheet stands over the tabs after a reload, and leaves by every way out', async ({ person }) => {
  const { page, open, signIn } = await person(await settled('Finn'));
  await signIn();
  const sheet = page.getByRole('dialog');
  const grabber = page.getByRole('button', { name: 'Dismiss sheet' });
  /** A sheet that still comes up would slip from under the finger. */
  const standing = async () => {
    await sheet.waitFor();
    await page.waitForFunction(() => {
      const panel = document.querySelector('[role=dialog]')!;
      return panel.getBoundingClientRect().y < 500 && panel.getAnimations().length === 0;
    });
  };
  const drag = async (distance: number) => {
    const { x, y, width } = (await grabber.boundingBox())!;
    await page.mouse.move(x + width / 2, y + 8);
    await page.mouse.down();
    await page.mouse.move(x + width / 2, y + 8 + distance, { steps: 6 });
    await page.mouse.up();
  };
  const waysOut = [
    () => page.keyboard.press('Escape'),
    () => page.mouse.click(200, 30),
    () => grabber.click(),
    () => drag(500),
  ];
  for (const leave of waysOut) {
    await open('/new-alert');
    await standing();
    // The keyboard stays in the sheet.
    for (let i = 0; i < 4; i++) await page.keyboard.press('Tab');
    expect(await page.evaluate(() => document.activeElement?.closest('[inert]') ?? null)).toBeNull();
    await leave();
    await sheet.waitFor({ state: 'detached' });
    await at(page, '/');
    await page.getByRole('tab', { name: 'Home', selected: true }).waitFor();
  }

  await open('/payid');
  await standing();
  await drag(-100);
  await page.waitForFunction(() => document.querySelector('[role=dialog]')!.getBoundingClientRect().y < 50);
  await sheet.getByRole('textbox').press('Escape');
  await at(page, '/');

  // What it showed was never stored.
  await open('/person-entries');
  await page.getByRole('tab', { name: 'Home', selected: true }).waitFor();
  await at(page, '/');
});

journey('The way back belongs to what lies on top, and leaves nothing typed behind', async ({ person }) => {
  const { people } = await housemates('Ada', 'Ben');
  const { page, signIn, open } = await person(people[0]);
  await signIn();
  await page.getByRole('button', { name: 'Add expense' }).click();
  const amount = page.getByRole('textbox', { name: /^Amount/ });
  const sheet = page.getByRole('dialog');
  await amount.fill('42.50');
  for (const goBack of [() => page.goBack(), () => page.keyboard.press('Escape')]) {
    await page.getByRole('button', { name: /^Split, / }).click();
    await sheet.waitFor();
    await goBack();
    await sheet.waitFor({ state: 'detached' });
    expect(await amount.inputValue()).toBe('42.50');
  }
  await page.goBack();
  await page.getByRole('dialog', { name: 'Discard this expense?' }).waitFor();
  await page.getByRole('button', { name: 'Discard' }).click();
  await page.getByRole('tab', { name: 'Home', selected: true }).waitFor();

  // Behind a page that its address has opened, a browser knows nothing of the app.
  await open('/add-expense');
  await amount.fill('42.50');
  await page.goBack();
  await page.getByRole('dialog', { name: 'Discard this expense?' }).waitFor();
  await page.getByRole('button', { name: 'Discard' }).click();
  await page.getByRole('tab', { name: 'Home', selected: true }).waitFor();

  // Loaded anew, it still takes one step to leave.
  await open('/add-expense');
  await amount.fill('42.50');
  await page.reload();
  await amount.waitFor();
  await page.goBack();
  await page.getByRole('tab', { name: 'Home', selected: true }).waitFor();

  // A page that a link has opened has only the tabs behind it.
  await open('/profile');
  await page.getByRole('button', { name: 'Go back' }).click();
  await page.getByRole('tab', { name: 'Settings', selected: true }).waitFor();
});
