/*
 * Goes through the app by keyboard and checks where the focus is and whether it can be seen. The
 * accounts, and any rows a journey needs, are put in the database first; then a page signs in as
 * one of them and opens a route. Focus is read from document.activeElement, either at once or by
 * waiting until it arrives, and the difference matters: waiting proves that the app moved the
 * focus without another key.
 */
import type { TestPerson } from '../local/testing';
import { comesToRest } from './at-rest';
import { journey } from './harness';
import { housemates } from './housemates';

journey('by keyboard, a bill is split by its lines and the focus stays in the sheet', async ({ person }) => {
  const { people } = await housemates('Ada', 'Ben');
  const { page, open, signIn } = await person(people[0] as TestPerson);
  await signIn();
  await open('/add-expense');

  // Looks once, for press() to decide whether another Tab is needed. The start of the label is
  // enough, since the rest changes with what was chosen.
  const isAt = (name: string) =>
    page.evaluate((start) => document.activeElement?.ariaLabel?.startsWith(start) ?? false, name);
  /** The focus comes there by itself. */
  const at = (name: string) =>
    page.waitForFunction((start) => document.activeElement?.ariaLabel?.startsWith(start), name);
  const press = async (name: string) => {
    // Tabs pressed before the control is there would use up the 30 steps for nothing.
    await page.locator(`[aria-label^="${name}"]:visible`).first().waitFor();
    for (let steps = 0; steps < 30 && !(await isAt(name)); steps += 1) await page.keyboard.press('Tab');
    expect(await isAt(name)).toBe(true);
    await page.keyboard.press('Enter');
  };

  await at('Amount');
  await page.keyboard.insertText('20');
  await press('Paid by');
  await press('Ben');
  // The label now has the choice in it, so this shows both that Ben was taken and that the focus
  // came back to the button.
  await at('Paid by, Ben');

  await press('Split');
  // The sheet has to hold the focus before the steps back begin, or they would start from the page
  // behind it.
  await page.waitForFunction(() => document.activeElement?.matches('[role=dialog]'));
  for (let steps = 0; steps < 8; steps += 1) {
    await page.keyboard.press('Shift+Tab');
    // The page behind is in main, so a step that escapes from the sheet would find it. With
    // nothing focused the result is null as well.
    expect(await page.evaluate(() => document.activeElement?.closest('main') ?? null)).toBeNull();
  }
  await press('Items');
  await press('Add an item');
  await at('Item');
  await page.keyboard.insertText('Chocolate');
  // From the item's name on to its price: the 12 typed next shows up as $12.00 in the line's
  // label.
  await page.keyboard.press('Tab');
  await page.keyboard.insertText('12');
  await press('Done');
  // The pressed button has gone.
  await press('Chocolate, shared, $12.00');
  await press('Ben');
  await at('Chocolate, Ben');
  await page.keyboard.press('Escape');
  await at('Split, Items');
});

journey('what the keyboard comes to can be seen, however far the page is scrolled', async ({ person }) => {
  const { people } = await housemates('Ada', 'Ben');
  const ada = people[0] as TestPerson;
  const { page, open, signIn } = await person(ada);
  await signIn();
  // Tabs on so many times and returns the names of focused elements that something covers or that
  // lie out of view. Each is judged by its middle point after the page has come to rest, so an
  // empty list means that all could be seen.
  const hiddenWithin = async (steps: number, frames?: number) => {
    const hidden: (string | null)[] = [];
    for (let step = 0; step < steps; step += 1) {
      await page.keyboard.press('Tab');
      await comesToRest(page, frames);
      const name = await page.evaluate(() => {
        const at = document.activeElement!;
        const { x, y, width, height } = at.getBoundingClientRect();
        // A sheet's grabber lies on the button that does the same for the keyboard.
        const shown = document
          .elementsFromPoint(x + width / 2, y + height / 2)
          .find((element) => !element.closest('[data-vaul-handle]'));
        // What lies on top may be a child of the focused element or a parent around it; anything
        // else covers it. Out of view, no element is found at the point, which counts as hidden.
        // Without label or text the name is '', so the caller compares with null.
        return shown && (at.contains(shown) || shown.contains(at)) ? null : (at.ariaLabel ?? at.textContent);
      });
      if (name !== null) hidden.push(name);
    }
    return hidden;
  };

  await open('/house');
  await page.getByText('Leave this house').waitFor();
  // Twice round, since the way back to the top begins at the end of the page.
  expect(await hiddenWithin(36, 4)).toEqual([]);

  // On a low window, the open header of a ledger covers half of its lines.
  const mine = { owner_id: ada.id, name: 'Caitlin' };
  const { data: friend } = await ada.client
    .from('personal_friends')
    .insert(mine)
    .select('id')
    .single()
    .throwOnError();
  // The index makes the dates, from 2026-03-01 for Car to 2026-03-04 for Lunch. The fixed zero
  // before the day holds for up to nine lines.
  const lines = ['Car', 'Taxi', 'Tickets', 'Lunch'].map((note, day) => ({
    owner_id: ada.id,
    friend_id: friend!.id,
    kind: 'they_owe',
    amount: 20,
    note,
    occurred_on: `2026-03-0${day + 1}`,
  }));
  await ada.client.from('personal_entries').insert(lines).throwOnError();
  await page.setViewportSize({ width: 360, height: 640 });
  await open(`/friend/${friend!.id}`);
  await page.getByText('Taxi').waitFor();
  expect(await hiddenWithin(9)).toEqual([]);

  // From the end of the page round to its header, which goes along with the page only in part.
  await open('/house');
  await page.getByText('Leave this house').waitFor();
  await page.keyboard.press('Shift+Tab');
  expect([...(await hiddenWithin(8, 4)), ...(await hiddenWithin(1))]).toEqual([]);

  // From a sheet's last button back to its first.
  await page.setViewportSize({ width: 360, height: 400 });
  await open('/add-expense');
  await page.getByLabel('Amount').fill('20');
  await page.getByRole('button', { name: /^Split/ }).click();
  // The steps must begin with the sheet open, or they would test the page behind it.
  await page.getByRole('button', { name: 'Done' }).waitFor();
  expect(await hiddenWithin(20, 6)).toEqual([]);
});

journey('after an undo the keyboard goes on where it was', async ({ person }) => {
  const { house, people } = await housemates('Ada');
  const ada = people[0] as TestPerson;
  const milk = { house_id: house, name: 'Milk', added_by: ada.id };
  await ada.client.from('shopping_items').insert(milk).throwOnError();
  const { page, open, signIn } = await person(ada);
  await signIn();
  await open('/shopping');
  const field = page.getByLabel('Add to the shopping list');
  await page.getByLabel('Delete Milk').focus();
  await page.keyboard.press('Enter');
  const undo = page.getByRole('button', { name: /Undo$/ });
  await undo.waitFor();
  // The undo has to be the next stop after this field, and once it is used the focus must return
  // here.
  await field.focus();
  await page.keyboard.press('Tab');
  expect(await undo.evaluate((button) => button === document.activeElement)).toBe(true);
  await page.keyboard.press('Enter');
  await page.getByLabel('Delete Milk').waitFor();
  await page.waitForFunction(() => document.activeElement?.ariaLabel === 'Add to the shopping list');
});

journey('what a form refuses can be typed anew at once', async ({ person }) => {
  const { people } = await housemates('Ada');
  const { page, open, signIn } = await person(people[0] as TestPerson);
  await signIn();
  await open('/join-trip');
  const code = page.getByLabel('Trip code');
  await code.fill('ZZZZZZ');
  await code.press('Enter');
  await page.getByText('No trip has that code.').waitFor();
  // Sent to the page and not to the field: it takes away the last Z only if the field still has
  // the focus after the refusal.
  await page.keyboard.press('Backspace');
  expect(await code.inputValue()).toBe('ZZZZZ');
});
