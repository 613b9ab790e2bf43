/*
 * Takes one conversation through both of its ends: a housemate writes from the app's tab, and a
 * member of the staff answers and closes it. Roadmap, offer and staff rights are written with the
 * service's client beforehand, since the pages show what these tables hold. The two phones take
 * turns, and reloads bring one side's messages to the other where the journey needs them.
 */
import { service } from '../local/testing';
import { journey } from './harness';
import { housemates } from './housemates';

journey('somebody reports a bug from the app’s own tab, and the staff answer', async ({ person }) => {
  const [ada, kim] = (await housemates('Ada', 'Kim')).people;
  const maker = service();
  // This row is what sets Kim apart from Ada, who is refused the same page at the end.
  await maker.from('app_admins').insert({ user_id: kim!.id }).throwOnError();
  await maker
    .from('roadmap_items')
    .insert({
      title: 'Rosters',
      icon: 'calendar-outline',
      status: 'building',
      about: ['Turns for everybody.'],
    })
    .throwOnError();
  await maker
    .from('offers')
    .insert({ title: 'Cheaper vegetables', merchant: 'Green Crate', details: ['Say Hovi sent you.'] })
    .throwOnError();

  const user = await person(ada!);
  await user.signIn();
  await user.open('/hovi');
  await user.page.getByRole('button', { name: 'Cheaper vegetables' }).click();
  await user.page.getByText('Say Hovi sent you.').waitFor();
  // Closes what the offer opened, so that the next button can be reached.
  await user.page.keyboard.press('Escape');
  await user.page.getByRole('button', { name: 'Rosters' }).click();
  await user.page.getByText('Turns for everybody.').waitFor();
  await user.page.keyboard.press('Escape');
  await user.page.getByRole('link', { name: 'Tell us what to build next' }).click();
  await user.page.getByText('Great, tell us about it!').waitFor();
  await user.page.getByPlaceholder('Type a message').fill('A list of who owns which shelf');
  await user.page.getByRole('button', { name: 'Send message' }).click();
  // The link ends in the conversation's id, so sending the first message has led on to a chat of
  // its own.
  await user.page.waitForURL(/\/chat\/[0-9a-f-]{36}$/);

  const staff = await person(kim!);
  await staff.signIn();
  await staff.open('/hq/support');
  await staff.page.getByRole('button', { name: /^Ada .*Idea, waiting/ }).click();
  await staff.page.getByText('A list of who owns which shelf').last().waitFor();
  await staff.page.getByPlaceholder('Reply as Hovi').fill('On its way.');
  await staff.page.getByRole('button', { name: 'Send message' }).click();
  // The reply settles the idea by itself: the button goes without being pressed.
  await staff.page.getByRole('button', { name: 'Mark done' }).waitFor({ state: 'detached' });

  await user.page.reload();
  await user.page.getByText('On its way.').waitFor();

  // What the staff have not seen yet can't be done.
  const write = async (text: string) => {
    await user.page.getByPlaceholder('Type a message').fill(text);
    await user.page.getByRole('button', { name: 'Send message' }).click();
    // Waits until the message has left, so that the staff's next step surely comes after it.
    await user.page.getByText('Sending…').waitFor({ state: 'detached' });
  };
  await write('Thanks');
  await staff.page.reload();
  await staff.page.getByText('Thanks').last().waitFor();
  await write('It has to know the top shelf');
  // Kim's page was read before the second message, so this press doesn't close the conversation
  // but brings up what she missed. Having seen it, she can press again, and then the button goes.
  await staff.page.getByRole('button', { name: 'Mark done' }).click();
  await staff.page.getByText('It has to know the top shelf').last().waitFor();
  await staff.page.getByRole('button', { name: 'Mark done' }).click();
  await staff.page.getByRole('button', { name: 'Mark done' }).waitFor({ state: 'detached' });

  // Somebody who is not on the staff is told that there is no such page.
  await user.open('/hq/support');
  await user.page.getByText('Not found').waitFor();
});
