import { ask } from '../local/household';
import type { TestPerson } from '../local/testing';
import { comesToRest } from './at-rest';
import { journey } from './harness';
import { housemates } from './housemates';
import { showInLargeLetters } from './small-phone';

/** A dinner that Ada paid, split with Ben, who is on Hovi, and with Cai, who is only a name in her ledger. */
async function dinner(ada: TestPerson, ben: TestPerson): Promise<string> {
  const row = await ask<string>(ada, 'link_housemate', { p_user: ben.id });
  const { data: cai } = await ada.client
    .from('personal_friends')
    .insert({ owner_id: ada.id, name: 'Cai' })
    .select('id')
    .single()
    .throwOnError();
  const shares = [null, row, cai.id].map((friend_id) => ({ friend_id, amount: 10 }));
  const item = { price: 30, for_owner: false, friend_ids: [row, cai.id] };
  return ask(ada, 'save_personal_split', {
    p_split: null,
    p_description: 'Dinner',
    p_total: 30,
    p_spent_on: '2026-10-12',
    p_paid_by: null,
    p_mode: 'itemised',
    p_shares: shares,
    p_items: [{ ...item, name: 'Ramen' }],
  });
}

journey('a friend looks at a bill, and its owner takes it back', async ({ person }) => {
  const { people } = await housemates('Ada', 'Ben');
  const [ada, ben] = people;
  const id = await dinner(ada, ben);

  const friend = await person(ben);
  await friend.signIn();
  await friend.open(`/split/${id}`);
  await friend.page.getByText('You & Cai', { exact: true }).waitFor();
  expect(await friend.page.getByRole('button', { name: 'Undo this split' }).count()).toBe(0);

  const owner = await person(ada);
  await owner.signIn();
  await owner.open(`/split/${id}`);
  const { page } = owner;
  await page.getByRole('button', { name: 'Undo this split' }).click();
  await page.getByText('Its lines come out of your ledger with Ben and Cai.').waitFor();
  await page.getByRole('button', { name: 'Undo split' }).click();
  await page.waitForURL((url) => !url.pathname.startsWith('/split'));

  await friend.page.reload();
  await friend.page.getByText('This split has been undone.').waitFor();
});

journey(
  'a bill is split with a housemate, and what was typed survives a closed sheet',
  async ({ person }) => {
    const { people } = await housemates('Ada', 'Ben');
    const [ada, ben] = people;
    const { page, signIn, open } = await person(ada);
    const press = (name: string | RegExp) => page.getByRole('button', { name, exact: true }).click();
    await signIn();
    await open('/new-split');
    // The first one comes with an introduction, which then stays away.
    await press('See how it works');
    await press('But Tavi only had ramen.');
    await press('Okay. Then what?');
    await press('Split a bill');
    await press('Ben');
    await press('Next · 1 person');
    await page.getByLabel('Amount in AUD').fill('25.01');
    await page.getByLabel('Dismiss sheet').click();
    await page.getByRole('button', { name: 'Split a bill' }).click();

    await page.getByText('Draft restored').waitFor();
    await press('Log $25.01');
    await page.getByText('Add what it was.').waitFor();
    await page.locator('input:focus').fill('Cinema');
    await press(/^Split, Equally/);
    await press('Shares');
    await press('Fewer shares for you');
    await page.getByText('Out of this one').waitFor();
    await press('Done');
    await press('Log $25.01');
    await page.getByText('Split receipt').filter({ visible: true }).first().waitFor();
    await press('Done');
    await page.getByText('Split saved · $25.01 owed to you').waitFor();

    const { data } = await ben.client.from('personal_splits').select('description, total').throwOnError();
    expect(data).toEqual([{ description: 'Cinema', total: 25.01 }]);
  },
);

journey('items read from a photo belong to whoever had them', async ({ person }) => {
  const { people } = await housemates('Ada', 'Ben');
  const ada = people[0];
  await ada.client.from('profiles').update({ splits_intro_seen: true }).eq('id', ada.id).throwOnError();
  const { page, signIn, open } = await person(ada);
  const press = (name: string | RegExp) => page.getByRole('button', { name }).first().click();
  await signIn();
  await open('/new-split');
  await press('Ben');
  await press('Next · 1 person');
  await press(/^Fill it in from a photo/);
  const chooser = page.waitForEvent('filechooser');
  await press(/^Choose from Photos/);
  await (await chooser).setFiles('assets/onboarding/receipt.jpg');
  await page.getByText('Receipt attached').waitFor();
  await press(/^Split, /);
  await press(/^Items/);
  await press(/Leggos Tomato paste/i);
  await press(/^Ben/);
  await page.getByText('Adds up to $74.31').waitFor();
  await page.keyboard.press('Escape');
  await press('Log $74.31');
  await press('Done');

  // Half of what is shared, and all of what was his: $3.20.
  await page.getByText(/^Split saved · \$38.7[56] owed to you$/).waitFor();
});

journey('on a small phone in large letters, people are found and an IOU is noted', async ({ person }) => {
  const { people } = await housemates('Ada', 'Ben');
  const ada = people[0] as TestPerson;
  const { page, open, signIn } = await person(ada);
  await signIn();
  await showInLargeLetters(page);

  const { data: friend } = await ada.client
    .from('personal_friends')
    .insert({ owner_id: ada.id, name: 'Cai' })
    .select('id')
    .single()
    .throwOnError();
  await open(`/personal-entry?friend=${friend.id}`);
  await page.getByLabel('Amount').fill('20');
  await page.keyboard.press('Tab');
  await page.keyboard.press('Tab');
  // The browser scrolls to the field, which must not take the focus from it.
  await comesToRest(page);
  await page.keyboard.type('Taxi');
  expect(await page.getByLabel('What was it for').inputValue()).toBe('Taxi');

  await ada.client.from('profiles').update({ splits_intro_seen: true }).eq('id', ada.id).throwOnError();
  await open('/new-split');
  const search = page.getByPlaceholder('Name or @username');
  for (const opener of [search, page.getByRole('button', { name: 'Add someone new' })]) {
    await page.setViewportSize({ width: 320, height: 568 });
    await opener.click();
    await page.waitForFunction(() => document.activeElement?.matches('input'));
    // What a phone's keyboard leaves.
    await page.setViewportSize({ width: 320, height: 318 });
    await page.waitForFunction(() => {
      const { x, y, height } = document.activeElement!.getBoundingClientRect();
      return document.elementFromPoint(x + 100, y + height / 2) === document.activeElement;
    });
  }
});
