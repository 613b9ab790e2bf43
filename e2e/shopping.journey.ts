import { comesToRest } from './at-rest';
import { journey, type Person } from './harness';
import { housemates } from './housemates';

/** The list as somebody uses it who has just signed in. */
async function openList(phone: Person) {
  await phone.signIn();
  await phone.open('/shopping');
  const { page } = phone;
  const field = page.getByLabel('Add to the shopping list');
  await field.waitFor();
  const press = (name: string) => page.getByRole('button', { name, exact: true }).click();
  const text = (words: string) => page.getByText(words, { exact: true });
  return {
    page,
    press,
    item: (name: string) => page.getByRole('checkbox', { name: `${name}. Added by` }),
    reads: (words: string) => text(words).waitFor(),
    /** Loads the list anew until what somebody else does has arrived. */
    async learns(words: string) {
      for (const end = Date.now() + 60_000; Date.now() < end && !(await text(words).isVisible()); ) {
        await press('Refresh');
        await page.waitForTimeout(250);
      }
      await text(words).waitFor();
    },
    async write(...names: string[]) {
      await field.focus();
      for (const name of names) {
        await page.keyboard.type(name);
        await page.keyboard.press('Enter');
      }
    },
  };
}

/** Somebody at home whose list holds two things. */
async function shopper() {
  const { house, people } = await housemates('Ada');
  const ada = people[0];
  const items = ['Milk', 'Bread'].map((name) => ({ house_id: house, name, added_by: ada.id }));
  await ada.client.from('shopping_items').insert(items).throwOnError();
  return ada;
}

journey('two housemates write, tick off and clear one list', async ({ person }) => {
  const { people } = await housemates('Ada', 'Ben');
  const open = async (who: number) => openList(await person(people[who]!));
  const [ada, ben] = await Promise.all([open(0), open(1)]);
  await ada.reads('Nothing on the list');
  await ada.write('Milk', '   ', 'Bread', 'Eggs', 'Soap');

  await ben.learns('4 things to get');
  await ben.item('Milk').click();
  await ben.item('Eggs').click();
  await ben.reads('2 things to get');
  await ben.press('Done, 2 items');
  await ben.item('Eggs').click();

  await ada.learns('3 things to get');
  await ada.press('Done, 1 item');
  expect(await ada.item('Milk').isChecked()).toBe(true);
  await ada.press('Clear');
  await ada.press('1 ticked item cleared. Undo');
  await ada.press('Done, 1 item');
  await ada.press('Delete Bread');
  await ada.press('“Bread” deleted. Undo');
  await ada.item('Bread').waitFor();
  await ada.press('Delete Soap');
  await ada.reads('2 things to get');
  // For the others it goes when it can no longer be undone.
  await ben.press('Refresh');
  await ben.reads('3 things to get');
  await ben.learns('2 things to get');
});

journey('a shop without signal', async ({ person }) => {
  const { page, item, press, reads, write } = await openList(await person(await shopper()));
  await reads('2 things to get');

  await page.context().setOffline(true);
  await item('Milk').click();
  await reads('Couldn’t tick that off. Check your connection and try again.');
  await reads('2 things to get');
  await write('Eggs');
  await reads('Couldn’t add that. Check your connection and try again.');
  await write('Rice');
  await page.getByRole('button', { name: 'Rice. Not added' }).waitFor();
  await page.context().setOffline(false);
  await press('Delete Rice');
  // The phone keeps a list once it was loaded.
  const listed = page.waitForResponse(
    async (answer) =>
      answer.url().includes('shopping_items?select') && (await answer.text()).includes('"Eggs"'),
  );
  await press('Eggs. Not added. Retry');
  await listed;
  await reads('3 things to get');

  // The network goes again as soon as a new item is saved.
  const listLost = '**/shopping_items?select=*';
  await page.route(listLost, (route) => route.abort());
  const lost = page.waitForEvent('requestfailed');
  await write('Soap');
  await lost;
  await comesToRest(page);
  await reads('4 things to get');
  await page.reload();
  await reads("Couldn't reach Hovi. What you see here may be out of date.");
  await item('Eggs').waitFor();
  await page.unroute(listLost);
  await press('Retry');
  await reads('4 things to get');
});

journey('the whole list by keyboard', async ({ person }) => {
  const { page, reads, write } = await openList(await person(await shopper()));
  /** Goes there by the Tab key alone, and presses a key on it. */
  const press = async (key: string, name: string) => {
    const there = () =>
      page.evaluate((label) => document.activeElement?.ariaLabel?.startsWith(label) ?? false, name);
    await page.getByLabel(name).waitFor();
    for (let steps = 0; steps < 30 && !(await there()); steps += 1) await page.keyboard.press('Tab');
    expect(await there()).toBe(true);
    await page.keyboard.press(key);
  };
  await press('Space', 'Milk. Added by');
  await reads('1 thing to get');
  await press('Enter', 'Done, 1 item');
  await press('Space', 'Milk. Added by');
  await press('Enter', 'Delete Bread');
  await press('Enter', '“Bread” deleted. Undo');
  await write('Eggs', 'Soap');
  await reads('4 things to get');
});

journey('what could not be added is still there when the app starts anew', async ({ person }) => {
  const ada = await openList(await person(await shopper()));
  await ada.page.route('**/shopping_items*', (route) =>
    route.request().method() === 'POST' ? route.abort() : route.fallback(),
  );
  await ada.write('Eggs');
  const eggs = ada.page.getByRole('button', { name: 'Eggs. Not added. Retry' });
  await eggs.waitFor();
  await ada.page.reload();
  await eggs.waitFor();
  await ada.page.unroute('**/shopping_items*');
  await eggs.click();
  await ada.reads('3 things to get');
  await eggs.waitFor({ state: 'detached' });
});
