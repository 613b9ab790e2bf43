/*
 * Plays two new accounts on two phones through signing up, sharing a house, logging, changing,
 * deleting and settling. The steps share one house and one running balance, so each stage builds
 * on the one before it and their order matters. At five points `agree` asks the backend for the
 * balances and waits until both home screens show the same figures. The helpers at the end turn a
 * phone into short verbs, and cents into the text that the home screen is searched for.
 */
import { formatMoney, toDollars } from '@/money/money';
import { ask, type Balance } from '../local/household';
import { newPerson, type TestPerson } from '../local/testing';
import { journey, type Person } from './harness';

journey('two strangers move in together, share a week, and settle it to the cent', async ({ person }) => {
  const [mayaAccount, benAccount] = await Promise.all([newPerson('Maya Lind'), newPerson('Ben Okafor')]);
  const maya = housemate(await person(mayaAccount));
  const ben = housemate(await person(benAccount));

  await maya.press('Log in');
  await maya.phone.continueWithGoogle();
  await maya.pickYear('2019');
  await maya.press(/Search your address/);
  await maya.page.getByRole('dialog', { name: 'Your address' }).getByRole('textbox').fill('31 Wattle');
  await maya.press(/31 Wattle Street.*NSW/);
  await maya.press('Continue');
  await maya.press(/^Use Wattle St/);
  await maya.press('Continue');
  await maya.press('One fewer');
  await maya.press('One fewer');
  await maya.press('Build my Hovi');
  // The code is part of this page's label, so it has to be read before Continue leads away from
  // it. Ben joins with it below.
  const code = (await maya.page.getByLabel(/^House code/).getAttribute('aria-label'))!;
  await maya.press('Continue');
  await maya.press('Continue');

  await ben.press('Use invite code');
  await ben.phone.continueWithGoogle();
  await ben.pickYear('2024');
  await ben.press('Continue');
  // The label is “House code” followed by the code itself. Without the prefix and the spaces, what
  // remains is the code to type.
  await ben.page.getByLabel('House code').fill(code.replace('House code', '').replaceAll(' ', ''));
  await ben.press(/^Join Wattle St/);
  await ben.page.getByRole('heading', { name: 'Know when you get paid.' }).waitFor();
  await ben.press('Continue');
  await ben.sees('$0.00');

  // `single` fails unless Maya's client reads exactly one house, so a second one made by accident
  // would end the journey here.
  const { data: house } = await mayaAccount.client.from('houses').select('id').single().throwOnError();
  /** What the backend counts is what both read at home. */
  const agree = async () => {
    const rows = await ask<Balance[]>(mayaAccount, 'group_balances', {
      p_group: house.id,
      p_settlement: null,
    });
    const reads = async ({ phone, sees }: typeof maya, { id }: TestPerson) => {
      await phone.open('/');
      // Somebody without a row counts as 0 cents. The wait is for the exact figure, so a screen
      // that is one cent off fails by running out of time.
      await sees(signed(rows.find(({ user_id }) => user_id === id)?.balance_cents ?? 0));
    };
    await Promise.all([reads(maya, mayaAccount), reads(ben, benAccount)]);
  };

  // 9001 cents can't be halved: one of the two carries a cent more, and the screens must agree
  // with the backend on who does.
  await maya.log('90.01', 'Groceries');
  // One share for Maya and two for Ben make 11.11 and 22.22 of 33.33. The id is kept for the link
  // with which Ben asks for a change.
  const pizza = await maya.log('33.33', 'Pizza', async () => {
    await maya.press('Shares');
    await maya.press('More shares for Ben');
  });
  await ben.log('50', 'Internet', async () => {
    await ben.press('Amounts');
    await ben.press(/^Maya, amount/);
    await ben.page.getByRole('textbox', { name: 'Maya, amount' }).fill('12.34');
  });
  await agree();

  await ben.phone.open(`/add-expense?edit=${pizza}`);
  await ben.page.getByLabel('Amount in AUD').fill('40.03');
  await ben.press('Send request to Maya');
  await ben.press('Send request');
  await ben.page.getByText('The change applies once they approve it.').waitFor();
  await maya.press('Refresh');
  await maya.press(/^Ben wants to change “Pizza”/);
  await maya.press('Approve');
  // The question's button has the same name as the one that opened it. `press` would take the
  // first match, so the last is clicked here.
  await maya.button('Approve').last().click();
  // Once the request has gone from the page, the approval has been dealt with; asking for balances
  // earlier could still count the old amount.
  await maya.page.getByText('Requests waiting on you').waitFor({ state: 'detached' });
  await agree();

  await maya.phone.open('/activity');
  await maya.press(/^Groceries/);
  await maya.press(/^Delete/);
  await maya.button('Delete').last().click();
  await maya.press(/^Expense deleted/);
  await maya.press(/^Groceries/);
  await agree();

  await maya.phone.open('/settle');
  await maya.button('Hold to settle').press('Enter');
  // Ben opens his page after this wait, so that Maya's payment is there for him to confirm.
  await maya.page.getByLabel('Waiting, 1 payment left').waitFor();
  await ben.phone.open('/settle');
  await ben.press(/^Paid, /);
  await maya.press('Refresh');
  await maya.page.getByLabel(/^Settled, /).waitFor();
  await agree();

  await ben.press('Add expense');
  // The amount waits for its figures.
  await ben.page.locator('input:focus').fill('9');
  await ben.page.getByLabel('What was it?').fill('Milk');
  await ben.press('Log $9.00');
  await ben.page.waitForURL(/expense-receipt/);
  await agree();
  await ben.phone.open('/activity');
  await ben.page.getByText('1 expense', { exact: false }).filter({ visible: true }).first().waitFor();
});

/**
 * Zero has no sign. The minus is the typographic “−” and not a hyphen, because `sees` compares the
 * whole name: -5489 cents are looked for as “−$54.89”.
 */
const signed = (cents: number) =>
  `${cents > 0 ? '+' : cents < 0 ? '−' : ''}${formatMoney(toDollars(Math.abs(cents)), 'AUD')}`;

/** What somebody does with the phone in these days. */
function housemate(phone: Person) {
  const { page } = phone;
  // A string has to be the whole name, or “Continue” would also find “Continue with Google”. A
  // pattern may match part of it.
  const button = (name: string | RegExp) =>
    page.getByRole('button', { name, exact: typeof name === 'string' });
  const press = (name: string | RegExp) => button(name).first().click();
  return {
    phone,
    page,
    button,
    press,
    sees: (figure: string) => page.getByRole('img', { name: figure, exact: true }).first().waitFor(),
    async pickYear(year: string) {
      await press(/Pick a year/);
      await page.getByRole('combobox', { name: 'In Australia since' }).selectOption(year);
      await press('Done');
    },
    /** Adds an expense, split equally unless `split` says otherwise, and answers its id. */
    async log(amount: string, what: string, split?: () => Promise<void>) {
      await phone.open('/add-expense');
      await page.getByLabel('Amount in AUD').fill(amount);
      await page.getByLabel('What was it?').fill(what);
      // `split` runs while the split's own controls are open, between the press that opens them
      // and Done, so callers press nothing but the controls inside.
      if (split) {
        await press(/^Split/);
        await split();
        await press('Done');
      }
      await press(/^Log \$/);
      await page.waitForURL(/expense-receipt/);
      // The receipt's link carries the new id, which is why the wait for that page comes first.
      return new URL(page.url()).searchParams.get('id')!;
    },
  };
}
