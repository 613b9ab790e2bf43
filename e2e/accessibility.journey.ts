/*
 * Derives a link for nearly every screen from the route files, opens each on a signed-in phone or
 * as a visitor, and gathers the accessibility faults found there. A screen that is added as a file
 * is thus covered without being listed. Several phones empty one shared list of paths and add to
 * one shared list of faults, which is compared at the end so that one run reports them all.
 */
import { readdirSync } from 'node:fs';
import path from 'node:path';
import { makeSampleHousehold } from '../local/sample-household';
import { service } from '../local/testing';
import { faultsOn, settle } from './accessibility';
import { journey } from './harness';

const ROUTES = path.join(__dirname, '../src/routes');
/** Specimens have a journey of their own, and the others show nothing that a link could bring. */
const ELSEWHERE = /^(gallery|app-alert|typed-confirm)/;
/**
 * Written as the paths come out below, since they are taken from that list by exact comparison and
 * left to the visitor.
 */
const SIGNED_OUT = ['/welcome', '/sign-in', '/how-hovi-works'];
const PHONES = 4;

/** Each part of a page belongs to a landmark that screen readers can jump to. */
const LANDMARKS = { region: { enabled: true }, 'landmark-one-main': { enabled: true } };

journey('Every screen is readable, named and has its landmarks', async ({ person }) => {
  await makeSampleHousehold();
  // Takes whichever matching row comes first, and fails when there is none, so a gap in the sample
  // data shows before any screen is opened.
  const find = async (table: string, match: object = {}) =>
    (await service().from(table).select('id').match(match).limit(1).single().throwOnError()).data!
      .id as string;
  const trip = await find('houses', { type: 'trip' });
  const jack = await find('profiles', { username: 'jackt' });
  const mia = await find('profiles', { username: 'mia_n' });
  const expense = await find('expenses', { description: 'Barbecue supplies' });
  // The key is the first part of a route: `/expense/[id]` gets the expense. Routes not named here
  // get Jack's id.
  const values: Record<string, string> = {
    trip,
    'trip-joined': trip,
    user: jack,
    expense,
    'expense-view': expense,
    friend: await find('personal_friends', { owner_id: mia }),
    alert: await find('house_alerts'),
    'alert-until': await find('house_alerts'),
    intro: 'shopping',
  };
  const query = `?${new URLSearchParams({ group: trip, userId: jack, find: '1' })}`;

  // Files starting with `_` or `+`, at any depth, are no screens. `(tabs)/index.tsx` shrinks to an
  // empty path and `a/index.tsx` to `/a`; the query is then added to each, so even the home
  // screen's entry is not an empty string, which would end the loop below early.
  const paths = readdirSync(ROUTES, { recursive: true, encoding: 'utf8' })
    .filter((file) => file.endsWith('.tsx') && !/(^|\/)[_+]/.test(file) && !ELSEWHERE.test(file))
    .map((file) => `/${file.replace(/\.tsx$|\(tabs\)\/|index(?=\.)/g, '').replace(/\/$/, '')}`)
    .filter((route) => !SIGNED_OUT.includes(route))
    .map((route) => route.replace(/\[\w+\]/, values[route.split('/')[1]!] ?? jack) + query);

  const visitor = await person('Visitor');
  const phones = await Promise.all(
    Array.from({ length: PHONES }, async () => {
      const phone = await person({ name: 'Mia Nguyen', email: 'mia_n@example.com' });
      await phone.signIn();
      return phone;
    }),
  );
  const faults: string[] = [];
  const visit = async ({ open, page }: typeof visitor, route: string) => {
    await open(route);
    await page.getByText(/\w/).filter({ visible: true }).first().waitFor();
    await settle(page);
    const found = await faultsOn(page, LANDMARKS);
    faults.push(...found.map((fault) => `${route.split('?')[0]}: ${fault}`));
  };
  await Promise.all([
    ...phones.map(async (phone) => {
      // `shift` takes a path off the list in one step, so no two phones visit the same one, and a
      // slow screen holds up just its own phone.
      for (let route = paths.shift(); route; route = paths.shift()) await visit(phone, route);
    }),
    (async () => {
      for (const route of SIGNED_OUT) await visit(visitor, route);
    })(),
  ]);
  expect(faults).toEqual([]);
});
