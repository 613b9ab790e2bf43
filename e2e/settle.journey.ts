/*
 * Settles debts between two people on two pages, from the hold that closes a period or trip to
 * payments marked as paid, disputed, made in part or reopened. Spending goes in through the
 * household helpers, in cents, and settler() signs a phone in and wraps its page in short steps
 * that mostly wait for words or labels. A page is told to refresh before it is asked for what the
 * other person did, so the order of steps across both pages matters.
 */
import { ask, mark, settle, settlements, spend, travelTogether } from '../local/household';
import { comesToRest } from './at-rest';
import { faultsOn } from './faults';
import { journey, type Person } from './harness';
import { housemates } from './housemates';

/** Somebody with a settle screen open. */
async function settler(phone: Person, route = '/settle') {
  await phone.signIn();
  await phone.open(route);
  const { page } = phone;
  // Exact keeps "Reopen" apart from "Reopen this period". It has no effect on a pattern, which
  // brings its own anchors.
  const button = (name: string | RegExp) => page.getByRole('button', { name, exact: true });
  return {
    page,
    button,
    press: (name: string | RegExp) => button(name).click(),
    reads: (words: string | RegExp) =>
      page.getByText(words, { exact: true }).filter({ visible: true }).first().waitFor(),
    stamped: (words: string) => page.getByLabel(words, { exact: true }).waitFor(),
    // Keeps the mouse down for as long as until() takes, so the caller decides whether the hold is
    // cut short or lasts until its outcome shows.
    async hold(name: string, until: () => Promise<void>) {
      const control = button(name);
      // Unlike a click, bare mouse moves don't scroll, so the control must be in view before its
      // place is measured.
      await control.scrollIntoViewIfNeeded();
      const { x, y } = (await control.boundingBox())!;
      await page.mouse.move(x + 40, y + 20);
      await page.mouse.down();
      await until();
      await page.mouse.up();
    },
  };
}

journey('two housemates settle to the cent, from the hold to the last payment', async ({ person }) => {
  const { house, people } = await housemates('Ada', 'Ben');
  const [ada, ben] = people;
  // Ada pays 66.67, of which Ben owes 33.33; from the soap Ada owes him 1.01. That leaves 33.33 -
  // 1.01 = 32.32 for Ben to pay. Ada's 66.67 of 67.68 in all is 98.5%, shown as 99%.
  await spend(ada, house, { [ada.id]: 3334, [ben.id]: 3333 }, { description: 'Groceries' });
  await spend(ben, house, { [ada.id]: 101 }, { description: 'Soap', category: 'household' });

  const first = await settler(await person(ada));
  await first.press(/^You paid \$66\.67, 99%/);
  await first.reads('Paid by You');
  await first.press('Close');
  // Let go after 300 milliseconds, this must settle nothing: the same button has to be there for
  // the whole hold that follows.
  await first.hold('Hold to settle', () => first.page.waitForTimeout(300));
  await comesToRest(first.page);
  await first.hold('Hold to settle', () => first.stamped('Waiting, 1 payment left'));
  await first.reads('$32.32');
  expect(await faultsOn(first.page)).toEqual([]);

  const second = await settler(await person(ben));
  await second.page.getByRole('img', { name: 'Ben pays Ada $32.32.' }).waitFor();
  await second.press(/^Paid, /);
  await second.stamped(`Settled, ${monthOfToday()}`);

  await first.press('Refresh');
  await first.stamped(`Settled, ${monthOfToday()}`);
  await first.press(/^Not in your account yet\?/);
  await first.press(/^Mark as not paid/);
  await first.stamped('Waiting, 1 payment left');
  // Added only now, so that Ben's page has the PayID to copy after its next refresh.
  await ada.client.from('payids').insert({ user_id: ada.id, payid: '0412345678' }).throwOnError();
  await second.press('Refresh');
  await second.reads('Ada says not paid');
  await second.press(/^More about .* to Ada$/);
  await second.button('Copy PayID. Paste it into your bank app').waitFor();
  await second.press(/^Pay part now/);
  // Of the 32.32 owed, 12.30 is paid now and 20.02 stays as an IOU.
  await second.page.getByLabel('Amount to pay Ada now, in AUD').fill('12.30');
  await second.press('Pay $12.30 and rest as IOU');
  await second.reads('$12.30 paid, $20.02 as an IOU. Ada is told.');

  await first.press('Refresh');
  await first.reads('$12.30');
  await first.press(/^Not in your account yet\?/);
  await first.press(/^Mark as not paid/);
  await first.stamped('Waiting, 1 payment left');
  await second.press('Refresh');
  await second.reads('Ada says not paid');
  // Disputing the part payment brings back only the 12.30; the rest remains an IOU.
  await second.press('Paid, $12.30 to Ada');
  await second.stamped(`Settled, ${monthOfToday()}`);
  await first.press('Refresh');
  await first.stamped(`Settled, ${monthOfToday()}`);
  await first.press('Reopen this period');
  await first.press('Reopen');
  await first.button('Hold to settle').waitFor();
  // The whole period is open again, with both expenses in it: 66.67 + 1.01.
  await first.reads('$67.68');
});

journey('a trip is ended, settled by keyboard, shared and paid off', async ({ person }) => {
  const { people } = await housemates('Ada', 'Ben');
  const [ada, ben] = people;
  const trip = await travelTogether(people);
  await spend(ada, trip, { [ada.id]: 5000, [ben.id]: 5000 }, { category: 'food' });

  const organiser = await settler(await person(ada), `/trip-settle?group=${trip}`);
  // One press of a key does what the mouse does by holding.
  await organiser.button('Hold to end trip').press('Enter');
  // The next step has the focus by itself.
  await organiser.page.waitForFunction(() => document.activeElement?.ariaLabel === 'Hold to settle');
  await organiser.page.keyboard.press('Space');
  await organiser.stamped('Waiting, 1 payment left');
  // The button has gone: where it stood the keyboard goes on, and the outcome is read out.
  await organiser.page.locator(':focus').filter({ hasText: 'Waiting' }).waitFor();

  await organiser.press('Share with the group');
  const picture = organiser.page.getByLabel('The picture everyone gets: who pays whom');
  await picture.waitFor();
  // Listening starts before the press so that the download can't be missed. failure() waits for
  // its end and gives null if it went well.
  const download = organiser.page.waitForEvent('download');
  await organiser.press('Save image');
  expect(await (await download).failure()).toBeNull();

  await ask(ben, 'group_balances', { p_group: trip });
  const friend = await settler(await person(ben), `/trip-settle?group=${trip}`);
  await friend.press(/^Paid, /);
  // Ben's payment has to be through before Ada's page refreshes and reopens the trip.
  await friend.button('Back').waitFor();

  // Reopened with nothing new on it, the trip can be ended once more.
  await organiser.press('Refresh');
  await organiser.press('Reopen trip');
  await organiser.press('Reopen');
  await organiser.page.waitForURL(`**/trip/${trip}`);
  await organiser.page.goto(`/trip-settle?group=${trip}`);
  await organiser.button('Hold to end trip').press('Enter');
  await organiser.button('Reopen trip').waitFor();
});

journey('a second press marks no older payment in place of the first', async ({ person }) => {
  const older = /^1 payment (of yours )?left from/;
  for (const route of ['/', '/settle', '/trip-settle']) {
    // A new house for each route keeps the payments of one round out of the next.
    const { house, people } = await housemates('Ada', 'Ben');
    const [ada, ben] = people;
    const isTrip = route === '/trip-settle';
    const group = isTrip ? await travelTogether(people) : house;
    // Makes a debt of Ben's to Ada, settles it and returns its payment. A trip has to be ended
    // before it is settled, and so reopened before the next debt.
    const owe = async (cents: number) => {
      await spend(ada, group, { [ben.id]: cents });
      if (isTrip) await ask(ada, 'end_trip', { p_group: group });
      await settle(ada, group);
      return (await settlements(ada, group))[0]!.settlement_transfers[0]!;
    };
    const first = await owe(4500);
    await mark(ben, first, 'paid');
    if (isTrip) await ask(ada, 'reopen_trip', { p_group: group });
    await owe(2000);
    // Taken back, it waits again beside the newer one.
    await mark(ada, first, 'pending');

    const payer = await settler(await person(ben), isTrip ? `${route}?group=${group}` : route);
    if (isTrip) {
      // News of the older one's payment opens that one.
      await payer.page.goto(`${route}?group=${group}&settlement=${first.settlement_id}`);
      await payer.button('Paid, $45.00 to Ada').waitFor();
      await payer.page.goto(`${route}?group=${group}`);
    }
    // The press under test: once the $20.00 is paid, the $45.00 must not slip in under the same
    // finger, but wait behind a line of its own.
    await payer.press('Paid, $20.00 to Ada');
    await payer.button(older).waitFor();
    // The count looks only once, so what the press has set off must be loaded first, or an older
    // payment that came late would go unnoticed.
    await payer.page.waitForLoadState('networkidle');
    expect(await payer.button('Paid, $45.00 to Ada').count()).toBe(0);
    await payer.press(older);
    await payer.button('Paid, $45.00 to Ada').waitFor();
  }
});

/**
 * Reckoned in Sydney's time wherever the tests run: at 20:00 UTC on 31 March it is already April
 * there.
 */
const monthOfToday = () =>
  new Intl.DateTimeFormat('en-AU', { month: 'long', timeZone: 'Australia/Sydney' }).format(new Date());
