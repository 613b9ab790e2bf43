import { readdirSync } from 'node:fs';
import path from 'node:path';
import { makeSampleHousehold } from '../local/sample-household';
import { service } from '../local/testing';
import { faultsOn } from './faults';
import { journey, type Person } from './harness';

const FOLDER = path.join(__dirname, '../src/routes');
const SIGNED_OUT = ['/welcome', '/sign-in', '/how-hovi-works'];
/** Specimens have a journey of their own, and the others show nothing that a link could bring. */
const ELSEWHERE = /^\/(gallery|app-alert|typed-confirm|person-entries)/;
const SIGNED_IN = readdirSync(FOLDER, { recursive: true, encoding: 'utf8' })
  .filter((file) => file.endsWith('.tsx') && !/(^|\/)[_+]/.test(file))
  .map((file) => `/${file.replace(/\.tsx$|\(tabs\)\//g, '')}`.replace(/index$/, ''))
  .filter((route) => !SIGNED_OUT.includes(route) && !ELSEWHERE.test(route));

/** All screens in one journey would take too long on a busy machine. */
const PARTS = 3;
const PHONES = 4;

/** Each part of a page belongs to a landmark that screen readers can jump to, and sheets say what they are. */
const BESIDES = {
  region: { enabled: true },
  'landmark-one-main': { enabled: true },
  'aria-dialog-name': { enabled: true },
};

/** Visits the routes with all phones side by side. */
async function faultsOf(phones: Person[], routes: string[]): Promise<string[]> {
  const left = [...routes];
  const found: string[] = [];
  const visitNext = async (phone: Person): Promise<void> => {
    const route = left.shift();
    if (!route) return;
    await phone.open(route);
    await phone.page.getByText(/\w/).filter({ visible: true }).first().waitFor();
    for (const fault of await faultsOn(phone.page, BESIDES)) found.push(`${route}: ${fault}`);
    await visitNext(phone);
  };
  await Promise.all(phones.map(visitNext));
  return found;
}

/** The routes with something of the sample household to show. */
async function filledIn(routes: string[]): Promise<string[]> {
  const find = async (table: string, match: object = {}): Promise<string> =>
    (await service().from(table).select('id').match(match).limit(1).single().throwOnError()).data!.id;
  const [trip, jack, mia, expense] = await Promise.all([
    find('houses', { name: 'Great Ocean Road' }),
    find('profiles', { username: 'jackt' }),
    find('profiles', { username: 'mia_n' }),
    find('expenses', { description: 'Barbecue supplies' }),
  ]);
  const alert = await find('house_alerts', { sender: jack });
  const subjects: Record<string, string> = {
    trip,
    'trip-joined': trip,
    expense,
    'expense-view': expense,
    friend: await find('personal_friends', { owner_id: mia }),
    alert,
    'alert-until': alert,
    intro: 'shopping',
  };
  const query = new URLSearchParams({ group: trip, userId: jack, find: '1' });
  return routes.map(
    (route) => `${route.replace(/\[\w+\]/, subjects[route.split('/')[1]!] ?? jack)}?${query}`,
  );
}

let household: Promise<void> | undefined;

for (let part = 0; part < PARTS; part++) {
  journey(`Screens are accessible, and alike on a phone, part ${part + 1}`, async ({ person }) => {
    household ??= makeSampleHousehold();
    await household;
    const routes = await filledIn(SIGNED_IN.filter((_, index) => index % PARTS === part));
    const mia = { name: 'Mia Nguyen', email: 'mia_n@example.com' };
    const phones = await Promise.all(Array.from({ length: PHONES }, () => person(mia)));
    await Promise.all(phones.map((phone) => phone.signIn()));
    expect(await faultsOf(phones, routes)).toEqual([]);
  });
}

journey('So are the screens before signing in', async ({ person }) => {
  expect(await faultsOf([await person('Visitor')], SIGNED_OUT)).toEqual([]);
});
