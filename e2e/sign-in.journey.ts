import { journey } from './harness';

journey('Two people sign in side by side', async ({ person }) => {
  const [maya, tom] = await Promise.all([person('Maya Lindqvist'), person('Tom')]);
  await Promise.all([maya.signIn(), tom.signIn()]);
  console.log(maya.page.url(), tom.page.url());
});
