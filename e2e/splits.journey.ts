import { ask } from '../local/household';
import type { TestPerson } from '../local/testing';
import { journey } from './harness';
import { housemates } from './housemates';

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
  const [ada, ben] = people as [TestPerson, TestPerson];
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
  await page.getByText('Its lines come out of Ben, Cai’s ledger.').waitFor();
  await page.getByRole('button', { name: 'Undo split' }).click();
  await page.waitForURL((url) => !url.pathname.startsWith('/split'));

  await friend.page.reload();
  await friend.page.getByText('This split has been undone.').waitFor();
});
