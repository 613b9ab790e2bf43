/*
 * Follows money between two friends who each keep a ledger of the other, through sharing, parting
 * and sharing again. Some entries are made on the screens and others are inserted through each
 * person's own client, which sets up a history quickly. An invitation travels as it would in life:
 * it is copied on one phone, read from the clipboard and opened on the other. Final balances are
 * the real check, since they come out right only if both ledgers were joined correctly.
 */
import type { Page } from 'playwright-core';
import { ask, timePasses, today } from '../local/household';
import type { TestPerson } from '../local/testing';
import { journey } from './harness';
import { housemates } from './housemates';

/** A slide by keyboard. */
const slide = (page: Page, name: RegExp) => page.getByRole('button', { name }).press('Enter');

journey('an IOU with a friend outside the house, who joins, sees it and pays it back', async ({ person }) => {
  // One call for each name puts the two in separate houses, so nothing but the invitation links
  // them. Promise.all keeps the order of the names, whichever is ready first.
  const [ada, bo] = await Promise.all(
    ['Ada', 'Bo'].map(async (name) => (await housemates(name)).people[0] as TestPerson),
  );
  const lender = await person(ada!);
  await lender.signIn();
  await lender.open('/friends');
  await lender.page.getByRole('button', { name: 'Log an IOU' }).click();
  await lender.page.getByRole('button', { name: 'Add someone new' }).click();
  await lender.page.getByLabel('Name', { exact: true }).fill('Bo');
  // Without exact, “Add” would also match “Add someone new”.
  await lender.page.getByRole('button', { name: 'Add', exact: true }).click();
  await lender.page.getByLabel('Amount').fill('42.50');
  await lender.page.getByLabel('What was it for').fill('Concert');
  await slide(lender.page, /Slide to log \$42.50/);
  await lender.page.getByText('IOU logged · Bo owes you $42.50').waitFor();

  await lender.page.getByRole('button', { name: /^Bo/ }).click();
  // Reading the clipboard from a script needs this permission, or readText is refused.
  await lender.page.context().grantPermissions(['clipboard-read', 'clipboard-write']);
  await lender.page.getByRole('button', { name: 'Invite Bo' }).click();
  await lender.page.getByText('Invite copied').waitFor();
  const message = await lender.page.evaluate(() => navigator.clipboard.readText());
  // Only the path is cut out of the message, and it opens against the base address of the
  // borrower's own browser context.
  const [invitation] = /\/friend-invite\/\w+/.exec(message) ?? [];

  const borrower = await person(bo!);
  await borrower.signIn();
  await borrower.open(invitation!);
  await borrower.page.getByText('Ada invited you to a shared ledger').waitFor();
  await borrower.page.getByRole('button', { name: 'Accept' }).click();
  // The same entry seen from the other side: what Ada logged as owed to her reads as lent to Bo.
  await borrower.page.getByRole('button', { name: 'Lent you $42.50, Concert' }).waitFor();
  await borrower.page.getByRole('button', { name: 'Settle up' }).click();
  await slide(borrower.page, /Slide to record \$42.50/);
  await borrower.page.getByText('Payment recorded · all square with Ada').waitFor();
  await borrower.page.getByText('All settled up').waitFor();

  // Loads the page again, so that Bo's payment is fetched rather than looked for on an old screen.
  await lender.open('/friends');
  await lender.page.getByText('All square').waitFor();
  await lender.page.getByRole('button', { name: /^Bo/ }).click();
  await lender.page.getByRole('button', { name: 'Settled up $42.50, Payment' }).waitFor();
});

journey('two stop sharing with money open, note on, and share again by a link', async ({ person }) => {
  const [ada, bo] = (await Promise.all(
    ['Ada', 'Bo'].map(async (name) => (await housemates(name)).people[0]),
  )) as [TestPerson, TestPerson];
  // Nothing is sent yet. The query runs once awaited, so the next line can still ask for the new
  // row's id.
  const friends = ada.client.from('personal_friends').insert({ owner_id: ada.id, name: 'Bo' });
  const adasBo = (await friends.select('id').single().throwOnError()).data.id;
  const p_code = await ask(ada, 'create_friend_invite', { p_friend: adasBo });
  // Returns Bo's own entry for Ada. Each side has its own id for the other, and a note must use
  // the id from its owner's list.
  const bosAda = await ask<string>(bo, 'accept_friend_invite', { p_code });
  const note = ({ id, client }: TestPerson, friend_id: string, kind: string, amount: number) =>
    client
      .from('personal_entries')
      .insert({ owner_id: id, friend_id, kind, amount, occurred_on: today() })
      .throwOnError();
  // Noted while the ledger is shared, so this loan belongs to both sides before they part.
  await note(ada, adasBo, 'they_owe', 30);

  const lender = await person(ada);
  await lender.signIn();
  await lender.open(`/friend/${adasBo}`);
  await lender.page.getByRole('button', { name: 'More' }).click();
  await lender.page.getByRole('button', { name: 'Stop sharing this ledger' }).click();
  // Exact, because “Stop sharing this ledger” contains the same words.
  await lender.page.getByRole('button', { name: 'Stop sharing', exact: true }).click();
  await lender.page.getByText('Private since').waitFor();

  // He alone notes his first payments; both note the next loan, and that he has paid all.
  for (const amount of [5, 15]) await note(bo, bosAda, 'i_paid', amount);
  // The loan of 40 and the payment of 50 are each noted by both. Once joined, 30 + 40 lent and 5 +
  // 15 + 50 paid give 70 − 70 = 0. Counting the pairs twice would give 110 − 120, and Bo would
  // seem to have paid 10 too much.
  await note(ada, adasBo, 'they_owe', 40);
  await note(bo, bosAda, 'i_owe', 40);
  await note(ada, adasBo, 'they_paid', 50);
  await note(bo, bosAda, 'i_paid', 50);
  await timePasses(ada, bo);

  await lender.page.context().grantPermissions(['clipboard-read', 'clipboard-write']);
  await lender.open(`/friend/${adasBo}`);
  await lender.page.getByRole('button', { name: 'Share again' }).click();
  await lender.page.getByText('Invite copied').waitFor();
  const message = await lender.page.evaluate(() => navigator.clipboard.readText());
  const borrower = await person(bo);
  await borrower.signIn();
  await borrower.open(/\/friend-invite\/\w+/.exec(message)![0]);
  await borrower.page.getByRole('button', { name: 'Accept' }).click();
  // The wait accepts a single match only, so it fails if the payment that both noted is listed
  // twice.
  await borrower.page.getByRole('button', { name: 'Settled up $50.00, Payment' }).waitFor();
  await borrower.page.getByText('All settled up').waitFor();
  await lender.open(`/friend/${adasBo}`);
  await lender.page.getByText('All settled up').waitFor();
});

journey(
  'who picks a housemate for a bill is led to the invitation that waits from them',
  async ({ person }) => {
    const { people } = await housemates('Ada', 'Bo');
    const [ada, bo] = people;
    await ada.client.from('profiles').update({ splits_intro_seen: true }).eq('id', ada.id).throwOnError();
    // The first link takes effect at once and returns Ada's entry for Bo, which the notes and the
    // unlinking use.
    const friend_id = await ask<string>(ada, 'link_housemate', { p_user: bo.id });
    const note = (amount: number) =>
      ada.client
        .from('personal_entries')
        .insert({ owner_id: ada.id, friend_id, kind: 'they_owe', amount, occurred_on: today() })
        .throwOnError();
    await note(30);
    await ask(ada, 'unlink_ledger', { p_friend: friend_id });
    // Noted after the unlinking, so Bo doesn't see it until Ada accepts.
    await note(5);
    await timePasses(ada, bo);
    // Now the request comes from Bo, and after a parting it waits for Ada's answer instead of
    // linking straight away.
    await ask(bo, 'link_housemate', { p_user: ada.id });

    const { page, signIn, open } = await person(ada);
    await signIn();
    await open('/new-split');
    await page.getByRole('button', { name: 'Bo', exact: true }).click();
    await page.getByText('Bo wants to share a ledger with you.').waitFor();
    // In cents and negative, because Bo owes: still only the shared $30.00. Accepting adds the
    // $5.00 noted apart, hence the $35.00 below.
    expect(await ask(bo, 'personal_ledger_summary', {})).toMatchObject([{ cents: -3000 }]);
    await open('/people');
    await page.getByRole('button', { name: 'Accept Bo' }).click();
    await page.getByText('$35.00').first().waitFor();
  },
);
