/*
 * Follows what people do with their account and with each other: making friends, blocking,
 * changing name and e-mail address, and deleting the account. Each journey starts with a house of
 * its own and drives the settings pages through the two helpers. The backend is used directly to
 * block somebody, to read the mailed codes and to see what is left of a deleted profile.
 */
import type { Page } from 'playwright-core';
import { journey } from './harness';
import { housemates } from './housemates';

/**
 * A string matches any part of the name here. The click fails when several buttons fit, so names
 * must be telling enough for the page at hand.
 */
const press = (page: Page, name: string | RegExp) => page.getByRole('button', { name }).click();
const settings = async (page: Page, row: RegExp) => {
  await page.getByRole('tab', { name: 'Settings' }).click();
  await press(page, row);
};

journey('Housemates become friends; one blocks the other and takes it back', async ({ person }) => {
  const { people } = await housemates('Ada', 'Ben');
  const [ada, ben] = await Promise.all([person(people[0]), person(people[1])]);
  await Promise.all([ada.signIn(), ben.signIn()]);

  await settings(ada.page, /^Friends/);
  await press(ada.page, 'Add');
  // The request has to be out before Ben opens his list, which is not refreshed afterwards.
  await ada.page.getByText('Sent · 1').waitFor();
  await settings(ben.page, /^Friends/);
  await press(ben.page, 'Accept');
  await ben.page.getByRole('button', { name: /^Ada/ }).waitFor();
  // `count` answers at once without waiting, so it is asked after Ada has appeared among the
  // friends.
  expect(await ben.page.getByText('Suggested').count()).toBe(0);

  await people[1].client.rpc('block_user', { p_user: people[0].id }).throwOnError();
  await ben.open('/people');
  await press(ben.page, 'Unblock');
  // The page and the question both have an Unblock button; looking inside the dialog keeps them
  // apart.
  const question = ben.page.getByRole('dialog', { name: 'Unblock Ada?' });
  await question.getByRole('button', { name: 'Unblock' }).click();
  await ben.page.getByRole('button', { name: 'Add Ada' }).waitFor();
});

journey('Somebody takes another name and e-mail address, and later leaves for good', async (start) => {
  const { people } = await housemates('Ada', 'Ben');
  const { page, ...ben } = await start.person(people[1]);
  await ben.signIn();
  await settings(page, /^Your profile Name/);
  await page.getByLabel('Name', { exact: true }).fill('Benedict Oyelaran');
  await press(page, 'Save');
  await page.getByText('Benedict Oyelaran').waitFor();

  const codeSentTo = async (address: string) => {
    const mails = await fetch(`${start.backend.url}/local/mailbox?to=${encodeURIComponent(address)}`);
    // Takes the six digits from the subject of the first mail listed. It does not wait for mail,
    // so call it once the page asks for the code.
    return /\d{6}/.exec(((await mails.json()) as { subject: string }[])[0]!.subject)![0];
  };
  const address = people[1].email;
  await press(page, /^Account & security/);
  await press(page, /^Email/);
  await page.getByLabel('Email').fill(`new.${address}`);
  await press(page, 'Send code');
  // Both addresses have to confirm, the new one first and then the present one.
  for (const [text, receiver] of [
    ['Enter the 6-digit code', `new.${address}`],
    ['One more', address],
  ] as const) {
    await page.getByText(text).waitFor();
    await page.getByLabel('Code').fill(await codeSentTo(receiver));
    await press(page, 'Confirm');
  }
  await page.getByRole('button', { name: `Email new.${address}` }).waitFor();

  await press(page, 'Delete account');
  // Spaces around the word and small letters are accepted too.
  await page.getByLabel('Type DELETE to confirm').fill(' delete ');
  await press(page, 'Delete account');
  await page.waitForURL('**/sign-in');
  // The profile's row outlives the account under a neutral name, so Ada can still read whom she
  // shared expenses with.
  const { data } = await people[0].client.from('profiles').select('name').eq('id', people[1].id);
  expect(data).toEqual([{ name: 'Former housemate' }]);
});
