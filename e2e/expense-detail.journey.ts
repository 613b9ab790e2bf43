/*
 * Opens single expenses by link and checks what owner and housemate can do there: ask, decline,
 * delete, undo, approve, read the history and save the receipt. The expenses are made through the
 * backend, so that the journeys start at the page they are about. `look` signs a phone in, opens
 * the link and waits for the page, and gives back the verbs that the first two journeys use.
 */
import { ask, expenseArgs, spend } from '../local/household';
import { journey, type Person } from './harness';
import { housemates } from './housemates';

/** A phone with an expense open, as a notification's link opens it. */
async function look(phone: Person, link: string) {
  // Signing in comes first, so that the link opens for somebody who is known.
  await phone.signIn();
  await phone.open(link);
  const { page } = phone;
  await page.getByText('Paid by', { exact: true }).waitFor();
  return {
    page,
    // Text on a screen that is still in the page but hidden doesn't count.
    reads: (words: string) =>
      page.getByText(words, { exact: true }).filter({ visible: true }).first().waitFor(),
    // A question's button often shares its name with the one that opened it. The last match is the
    // question's once that is open, and the page's before.
    press: (name: string) => page.getByRole('button', { name, exact: true }).last().click(),
  };
}

journey(
  'the owner of an expense declines a request to delete it, deletes it after all, and takes that back',
  async ({ person }) => {
    const { house, people } = await housemates('Ada', 'Ben');
    const [ada, ben] = people;
    // 500 and 501 cents make $10.01, which two can't share evenly. Ben has the odd cent, so his
    // page has to mention the rounding.
    const id = await spend(ada, house, { [ada.id]: 500, [ben.id]: 501 }, { description: 'Pizza' });

    const asker = await look(await person(ben), `/expense-view/${id}`);
    await asker.reads('You owe Ada');
    await asker.reads('Includes the 1¢ rounding');
    await asker.press('Ask to delete this expense');
    await asker.press('Ask');
    await asker.reads('You asked to delete this expense');
    await asker.reads('Requests waiting on Ada');

    const owner = await look(await person(ada), `/expense-view/${id}`);
    await owner.reads('Requests waiting on you');
    // The first press opens the question and the second answers it.
    await owner.press('Decline');
    await owner.press('Decline');
    // The request must be gone before the owner deletes, or its own buttons and texts could still
    // be on the page.
    await owner.page.getByText('Requests waiting on you').waitFor({ state: 'detached' });
    await owner.press('Delete this expense');
    await owner.press('Delete');
    await owner.reads('Expense deleted');
    await owner.page.getByRole('button', { name: /Undo/ }).click();

    // Ben's page still shows the state from before. Read anew, it has the expense again, and he
    // can ask once more because his declined request no longer stands.
    await asker.page.reload();
    await asker.reads('Pizza');
    await asker.reads('Ask to delete');
  },
);

journey('a change approved from its link stands in the history, by keyboard alone', async ({ person }) => {
  const { house, people } = await housemates('Ada', 'Ben');
  const [ada, ben] = people;
  const args = expenseArgs(house, ada.id, { [ada.id]: 500, [ben.id]: 500 }, { description: 'Pizza' });
  await ask(ada, 'create_expense', args);
  // Ben's request is written straight to its table, with a patch that renames the expense and
  // leaves the money alone.
  const { data } = await ben.client
    .from('expense_edits')
    .insert({
      expense_id: args.p_id,
      edited_by: ben.id,
      status: 'pending',
      proposal: { patch: { description: 'Pasta' } },
    })
    .select('id')
    .single()
    .throwOnError();

  const { page, reads } = await look(
    await person(ada),
    `/expense/${args.p_id}?edit=${data.id}&group=${house}`,
  );
  const byKey = async (name: string) => {
    // Focus and Enter do what a click would, so a button that answers to a pointer alone fails
    // here.
    await page.getByRole('button', { name, exact: true }).last().focus();
    await page.keyboard.press('Enter');
  };
  await byKey('Approve');
  await reads('Approve this change?');
  await byKey('Approve');
  // The link still names the request after its approval, and the page then says that it is done
  // instead of offering it again.
  await reads('That change has already been approved — the expense below includes it.');
  await reads('Pasta');
  await byKey('View edit history, 1 edit');
  await page.getByRole('button', { name: /^Edit by Ben, .*, approved by Ada$/ }).focus();
  await page.keyboard.press('Enter');
  await reads('Renamed “Pizza” → “Pasta”');
  // Escape must close the history and bring the expense back into view.
  await page.keyboard.press('Escape');
  await reads('Paid by');
});

journey('a saved expense prints its receipt and can be kept as a picture', async ({ person }) => {
  const { house, people } = await housemates('Ada', 'Ben');
  const [ada, ben] = people;
  const id = await spend(ada, house, { [ada.id]: 500, [ben.id]: 500 }, { description: 'Pizza' });
  const phone = await person(ada);
  await phone.signIn();
  await phone.open(`/expense-receipt?id=${id}&added=1&told=Ben`);
  const { page } = phone;
  await page.getByRole('button', { name: 'Share' }).click();
  await page.getByRole('img', { name: 'The receipt image' }).waitFor();
  // The wait begins before the click, as a download that starts at once would otherwise be missed.
  const download = page.waitForEvent('download');
  await page.getByRole('button', { name: 'Save image' }).click();
  expect((await download).suggestedFilename()).toBe('hovi-receipt.png');
  // The keyboard goes on where it was, though the button took no presses while the picture was drawn.
  await page.waitForFunction(() => document.activeElement?.ariaLabel === 'Share');
  await page.getByRole('button', { name: 'Done' }).click();
  // The name comes from `told` in the link; the debt comes from the expense.
  await page.getByText('Ben notified').waitFor();
  await page.getByText('Ben owes you').waitFor();
});
