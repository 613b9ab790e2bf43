/*
 * Drives the expense form through equal, weighted and exact splits, offline saving, a look for
 * doubles, and changes by owner and housemate. `formOf` signs a phone in and wraps the form's
 * fields, and the results are then read on another person's phone, in the database or on the page
 * itself. Where timing matters, a request is held back by a promise that the journey resolves
 * itself, so that what happens meanwhile is certain and not a matter of speed.
 */
import { comesToRest } from './at-rest';
import { journey, type Person } from './harness';
import { housemates } from './housemates';
import { seenAboveKeyboard, showInLargeLetters } from './small-phone';

/** What people do with the expense form. */
async function formOf(phone: Person) {
  await phone.signIn();
  const { page } = phone;
  // `exact` applies to strings; a pattern is matched as it stands.
  const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true });
  return {
    page,
    button,
    async fill(amount: string, what: string) {
      await page.getByLabel('Amount in AUD').fill(amount);
      await page.getByLabel('What was it?').fill(what);
    },
    /** The cents that the form says somebody owes. */
    async owes(name: string) {
      // The group is found by the start of its label, such as “Ben, $3.34”, and the answer is the
      // part from the dollar sign on: “$3.34”.
      const line = await page.getByRole('group', { name: `${name}, $` }).getAttribute('aria-label');
      return line!.slice(line!.indexOf('$'));
    },
    figure: (text: string) => page.getByRole('img', { name: text, exact: true }),
  };
}

journey(
  'what one person adds, the other owes to the cent, also when it was added offline',
  async ({ person }) => {
    const { people } = await housemates('Ada', 'Ben', 'Cai');
    const [ada, ben] = people;
    const payer = await formOf(await person(ada));
    const other = await formOf(await person(ben));

    await payer.button('Add expense').click();
    // A comma is taken as the decimal point, as the button's $10.01 shows. Of 1001 cents among
    // three, two people owe 3.34 and one 3.33, so Ben's share is read from the form and not
    // assumed.
    await payer.fill('10,01', 'Woolies groceries');
    const first = await payer.owes('Ben');
    // Calling `answer` lets the held request go on. The executor runs at once, so `answer` is
    // already the real resolver when it is called.
    let answer = () => {};
    const held = new Promise<void>((resolve) => {
      answer = resolve;
    });
    // Holds the first save alone; later ones pass this route untouched.
    await payer.page.route('**/rpc/create_expense', (route) => held.then(() => route.continue()), {
      times: 1,
    });
    await payer.button('Log $10.01').click();
    // What shows while it saves is what is saved.
    const amount = payer.page.getByLabel('Amount in AUD');
    // Clicks by position, because a click on the field itself would wait until the field takes
    // input, which it should not do while saving.
    const { x, y } = (await amount.boundingBox())!;
    await payer.page.mouse.click(x + 5, y + 5);
    await payer.page.keyboard.type('9');
    expect(await amount.inputValue()).toBe('10.01');
    answer();
    await payer.page.waitForURL(/expense-receipt/);
    await other.button('Refresh').click();
    await other.figure(`−${first}`).waitFor();

    await payer.page.goto('/add-expense');
    await payer.fill('20', 'Pizza');
    await payer.button(/^Split/).click();
    await payer.button('Shares').click();
    // Shares of one, two and one make Ben's part half of 20, the $10.00 awaited below.
    await payer.button('More shares for Ben').click();
    await payer.button('Done').click();
    await payer.page.getByRole('group', { name: 'Ben, $10.00' }).waitFor();
    // The connection goes after the form is filled in and before the save, so the expense has to
    // be kept on the phone.
    await payer.page.context().setOffline(true);
    await payer.button('Log $20.00').click();
    await payer.page.getByText('Saved offline · syncs when you’re online').waitFor();
    await payer.page.waitForURL(({ pathname }) => pathname === '/');
    await payer.page.getByRole('group', { name: /^Pizza, .*Not sent yet/ }).waitFor();
    // What the backend refuses is not gone either.
    const refusal = { status: 403, json: { code: '42501', message: 'Not now' } };
    // The refusal is in place before the connection returns, so that the first attempt to send
    // meets it. The reload then shows that the expense is kept beyond the life of the page.
    await payer.page.route('**/rpc/create_expense', (route) => route.fulfill(refusal));
    await payer.page.context().setOffline(false);
    await payer.page.reload();
    await payer.button('Retry').waitFor();
    // Without this the retry would be refused as well.
    await payer.page.unroute('**/rpc/create_expense');
    await payer.button('Retry').click();
    await payer.button(/^Pizza/).waitFor();

    await other.button('Refresh').click();
    // Ben owes both shares to Ada: 3.34 and 10 make “−$13.34”. `toFixed` keeps both decimals and
    // drops what adding fractions may leave behind.
    await other.figure(`−$${(Number(first.slice(1)) + 10).toFixed(2)}`).waitFor();
  },
);

journey('what looks for its double in one tab is not sent from another', async ({ person }) => {
  const { house, people } = await housemates('Ada', 'Ben');
  const [ada] = people;
  const { page, fill, button } = await formOf(await person(ada));
  // A page of the same context shares the sign-in and the storage with the first, as a second tab
  // does.
  const other = await page.context().newPage();
  await other.goto(page.url());
  const refresh = other.getByRole('button', { name: 'Refresh', exact: true });
  await refresh.waitFor();
  await page.goto('/add-expense');
  let answer = () => {};
  const held = new Promise<void>((resolve) => {
    answer = resolve;
  });
  // Listens before anything is typed, since the look may begin before the button is pressed.
  const looked = page.waitForRequest(/purchased_at=eq/);
  await page.route(/purchased_at=eq/, (route) => held.then(() => route.continue()));
  // It looks as soon as the typing pauses.
  await fill('30', 'Pizza');
  await button('Log $30.00').click();
  // From here the first tab is held in the middle of its look, with the expense not yet sent.
  await looked;
  // The other tab talks to the backend and comes to rest, which gives it every occasion to send
  // the waiting expense as well.
  const refreshed = other.waitForResponse(/rest/);
  await refresh.click();
  await refreshed;
  await comesToRest(other);
  answer();
  // It would find itself, and ask.
  await page.waitForURL(/expense-receipt/);
  const { data } = await ada.client.from('expenses').select('id').eq('house_id', house).throwOnError();
  // Two rows would mean that both tabs had sent it.
  expect(data).toHaveLength(1);
});

journey('an expense is changed by its owner at once, and by others after asking', async ({ person }) => {
  const { people } = await housemates('Ada', 'Ben');
  const [ada, ben] = people;
  const owner = await formOf(await person(ada));
  await owner.button('Add expense').click();
  await owner.fill('30', 'Pizza');
  await owner.button('Log $30.00').click();
  await owner.page.waitForURL(/expense-receipt/);
  const id = new URL(owner.page.url()).searchParams.get('id')!;
  const edit = `/add-expense?edit=${id}`;

  await owner.page.goto(edit);
  await owner.button(/^Split/).click();
  await owner.button('Amounts').click();
  await owner.button(/^Ben, amount/).click();
  // The press before this turns Ben's amount into a field that can be typed in.
  await owner.page.getByRole('textbox', { name: 'Ben, amount' }).fill('12.34');
  await owner.button('Done').click();
  await owner.button('Save changes').click();
  await owner.page.waitForURL(({ pathname }) => pathname === '/');

  const asker = await formOf(await person(ben));
  await asker.figure('−$12.34').waitFor();
  await asker.page.goto(edit);
  await asker.page
    .getByText('Ada decides changes to this expense — yours are sent to be approved.')
    .waitFor();
  await asker.fill('40', 'Pizza and wine');
  // Leaving with changes asks first, and Keep editing must bring back the form with what was
  // typed, since that is what gets sent.
  await asker.button('Go back').click();
  await asker.button('Keep editing').click();
  await asker.button('Send request to Ada').click();
  await asker.button('Send request').click();
  await asker.page.getByText('The change applies once they approve it.').waitFor();

  await owner.page.goto(`/expense-view/${id}`);
  await owner.button('Approve').click();
  await owner.button('Approve').last().click();
  await owner.page.getByText('Requests waiting on you').waitFor({ state: 'detached' });
  const { data } = await ada.client
    .from('expenses')
    .select('amount, split_mode, expense_splits(amount)')
    .eq('id', id)
    .single()
    .throwOnError();
  // Ben still pays as much of it as before; who gets the odd cent is drawn.
  const shares = data.expense_splits.map(({ amount }) => amount).sort((a, b) => a - b);
  // Ben's 12.34 of 30 becomes 16.453 of 40, and Ada's part 23.547. One decimal for `closeTo`
  // allows less than 0.05 either way, enough for the odd cent; sorting puts the smaller share
  // first.
  expect([data.amount, ...shares]).toEqual([40, expect.closeTo(16.45, 1), expect.closeTo(23.55, 1)]);
});

journey('in large letters too, what is typed into a split shows above the keyboard', async ({ person }) => {
  const { people } = await housemates('Ada', 'Ben');
  const { page, button, fill } = await formOf(await person(people[0]));
  // The letters are enlarged before the form opens, so that it is laid out with them from the
  // start.
  await showInLargeLetters(page);
  await page.goto('/add-expense');
  await fill('20', 'Groceries');
  await button(/^Split/).click();
  await button('Items').click();
  await button('Add an item').click();
  await seenAboveKeyboard(page, page.getByLabel('Item', { exact: true }));
});
