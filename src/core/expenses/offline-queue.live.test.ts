import { randomUUID } from 'node:crypto';
import { waitFor } from '@testing-library/react-native';
import { seededRandom } from '@/money/seeded-random';
import { ask, newHouse, newTrip, today } from '../../../local/household';
import { service, signIn, type TestPerson } from '../../../local/testing';
import type { CreateExpenseInput } from './create-expense';

type Random = () => number;
type Run = ReturnType<typeof startApp>;

/** What a phone keeps when the app is gone. */
type Disk = { plain: Map<string, string>; keychain: Map<string, string>; files: Map<string, string> };

/** How much gets through; a silent one never tells. */
type Network = { quality: number; silent?: boolean };

const newDisk = (): Disk => ({ plain: new Map(), keychain: new Map(), files: new Map() });
const pause = (ms: number) => new Promise((resolve) => setTimeout(resolve, ms));

/** Loaded once: an app that starts anew loads only its own modules. */
const KITS = ['react', 'react-native', '@supabase/supabase-js', '@sentry/react-native'];
const kits = new Map(KITS.map((name) => [name, require(name)]));

/**
 * The app from its start to its end. Every touch of the disk and the network is a step; at the step named by
 * `stopAt` the app is gone, before or after the step was done, and nothing of it ever goes on.
 */
function startApp(disk: Disk, network: Network, random: Random, stopAt = Number.POSITIVE_INFINITY) {
  let steps = 0;
  let isGone = false;
  let stop = () => {};
  const stopped = new Promise<'stopped'>((resolve) => {
    stop = () => {
      isGone = true;
      resolve('stopped');
    };
  });
  const forever = new Promise<never>(() => {});

  async function step<T>(work: () => T | Promise<T>): Promise<T> {
    if (isGone) return forever;
    steps += 1;
    if (steps < stopAt) return work();
    if (steps === stopAt) {
      if (random() < 0.5) await Promise.resolve(work()).catch(() => {});
      stop();
    }
    return forever;
  }

  /** Good as the network is: requests that don't get out, answers that don't come back, and all else between. */
  const fetchThrough: typeof fetch = (input, init) =>
    step(async () => {
      const lost = () => new TypeError('Network request failed');
      const fate = random();
      await pause(random() * 8);
      if (network.silent) return forever;
      if (fate < network.quality) return fetch(input, init);
      if (fate < network.quality + (1 - network.quality) * 0.4) throw lost();
      if (fate > 0.97) return Response.json({ code: 'PGRST001', message: 'No connection' }, { status: 503 });
      const answers = await Promise.all(
        fate > 0.9 ? [fetch(input, init), fetch(input, init)] : [fetch(input, init)],
      );
      if (answers.length > 1) return answers[1]!;
      throw lost();
    });

  const onDisk = <T>(work: () => T) =>
    step(() => pause(random() * 2).then(() => (isGone ? forever : work())));
  const keptIn = (entries: Map<string, string>) => ({
    get: (key: string) => onDisk(() => entries.get(key) ?? null),
    set: (key: string, value: string) => onDisk(() => void entries.set(key, value)),
    remove: (key: string) => onDisk(() => void entries.delete(key)),
  });
  const plain = keptIn(disk.plain);
  const files = keptIn(disk.files);

  let app!: typeof import('./offline-queue') &
    typeof import('./offline-photos') &
    typeof import('./send-expense') &
    typeof import('@/core/backend/client');
  jest.isolateModules(() => {
    for (const [name, kit] of kits) jest.doMock(name, () => kit);
    jest.doMock('@/core/backend/fetch', () => ({ rilvaFetch: fetchThrough }));
    jest.doMock('@/platform/keychain', () => ({ keychain: keptIn(disk.keychain) }));
    jest.doMock('@/platform/plain-store', () => ({
      plainStore: { getItem: plain.get, setItem: plain.set, removeItem: plain.remove },
    }));
    jest.doMock('@/platform/kept-files', () => ({
      keepFile: async (folder: string, name: string, base64: string) => {
        await files.set(`${folder}/${name}`, base64);
        return `${folder}/${name}`;
      },
      readKeptFile: files.get,
      removeKeptFile: files.remove,
    }));
    app = {
      ...require('./offline-queue'),
      ...require('./offline-photos'),
      ...require('./send-expense'),
      ...require('@/core/backend/client'),
    };
  });
  return { ...app, stopped, stop };
}

async function signInTo({ supabase }: Run, person: TestPerson): Promise<void> {
  await supabase.auth.signOut({ scope: 'local' });
  await signIn(supabase, person);
}

/** Saves as the expense form does. */
const save = (
  app: Run,
  input: CreateExpenseInput & { id: string },
  base64: string | null,
  isWanted?: () => Promise<boolean>,
) => {
  const path = `${input.houseId}/${input.id}.jpg`;
  const withPath = base64 ? { ...input, receiptPath: path } : input;
  return app.sendExpense(withPath, base64 ? { base64, path } : null, isWanted);
};

/** A phone that two people share, on a bad network, with an app that may stop at any step. */
async function livePhone(seed: number) {
  const { next: random, pick, whole } = seededRandom(seed);
  const { id: house, people } = await newHouse('Ada', 'Ben');
  const disk = newDisk();
  const network = { quality: 1 };
  /** By expense id: who logged it, its photo, and whether the app said that it is saved. */
  const logged = new Map<string, { by: string; photo: string | null; told: boolean }>();

  const start = () => startApp(disk, network, random, whole(5, 125));
  let app = start();

  for (let turn = 0; turn < 30; turn += 1) {
    network.quality = pick([0, 0.3, 0.7, 1]);
    const action = async (): Promise<unknown> => {
      const { session } = (await app.supabase.auth.getSession()).data;
      const holder = people.find(({ id }) => id === session?.user.id);
      if (!holder || random() < 0.15) return signInTo(app, pick(people));
      // The gate sends what waits, and nobody waits for it.
      if (random() < 0.4) return void app.flushQueue(holder.id).catch(() => {});
      const id = randomUUID();
      const photo = random() < 0.5 ? Buffer.from(`photo of ${id}`).toString('base64') : null;
      const entry = { by: holder.id, photo, told: false };
      logged.set(id, entry);
      await save(
        app,
        {
          id,
          houseId: house,
          payerId: holder.id,
          createdBy: holder.id,
          description: id,
          amountCents: 100 + turn,
          expenseDate: today(),
          mode: 'equal',
          splits: new Map(people.map((person, index) => [person.id, index ? 50 : 50 + turn])),
          notify: false,
          atomic: true,
        },
        photo,
      );
      entry.told = true;
    };
    // A refusal is shown to the user, who was not told that anything is saved.
    const end = await Promise.race([action().catch(() => {}), app.stopped]);
    if (end === 'stopped') app = start();
  }

  // At last both have a good network, and press "Retry" where something failed.
  network.quality = 1;
  app.stop();
  app = startApp(disk, network, random);
  for (const person of people) {
    await signInTo(app, person);
    await app.flushQueue(person.id);
    for (const { id } of await app.failedExpenses(person.id)) await app.retryPending(id, person.id);
  }
  return { house, logged, queue: await app.readQueue() };
}

// The client kit writes lost requests to the console.
beforeAll(() => void jest.spyOn(console, 'error').mockImplementation(() => {}));

// SEEDS=300 looks further.
const SEEDS = Array.from({ length: Number(process.env.SEEDS ?? 12) }, (_, index) => index + 1);

test.each(SEEDS)('every logged expense is stored exactly once, photo included (phone %i)', async (seed) => {
  const { house, logged, queue } = await livePhone(seed);
  expect(queue).toEqual([]);

  const { data: stored } = await service()
    .from('expenses')
    .select('id, description, created_by, amount, receipt_path, expense_splits(amount)')
    .eq('house_id', house)
    .throwOnError();
  const ids = stored.map(({ description }) => description);
  expect(new Set(ids).size).toBe(ids.length);
  expect([...logged].filter(([id, { told }]) => told && !ids.includes(id))).toEqual([]);

  for (const expense of stored) {
    const { by, photo } = logged.get(expense.id)!;
    const shares = expense.expense_splits.reduce((sum, { amount }) => sum + amount * 100, 0);
    expect([expense.created_by, Math.round(shares)]).toEqual([by, Math.round(expense.amount * 100)]);
    expect(expense.receipt_path !== null).toBe(photo !== null);
    if (!expense.receipt_path) continue;
    const { data } = await service().storage.from('receipts').download(expense.receipt_path);
    expect(Buffer.from(await data!.arrayBuffer()).toString('base64')).toBe(photo);
  }
});

test.each([
  ['they are sent', undefined],
  ['it looks for the same one', () => new Promise<never>(() => {})],
])('an expense and its photo are not lost when the app ends while %s', async (_, isWanted) => {
  const { id: houseId, people } = await newHouse('Ada');
  const [ada] = people;
  const disk = newDisk();
  const network: Network = { quality: 1 };
  const app = startApp(disk, network, seededRandom(1).next);
  await signInTo(app, ada);
  network.silent = true;
  const id = randomUUID();
  const input = { ...taxi(houseId, ada), id };
  void save(app, input, Buffer.from('photo').toString('base64'), isWanted);
  await waitFor(async () => expect(await app.readQueue()).toHaveLength(1));
  expect(await app.flushQueue(ada.id)).toEqual({ saved: 0, failed: 0 });
  expect(await app.pendingExpenses(houseId, ada.id)).toMatchObject([{ isBeingSent: true }]);

  network.silent = false;
  const next = startApp(disk, network, seededRandom(2).next);
  expect([await app.wasInterrupted(ada.id), await next.wasInterrupted(ada.id)]).toEqual([false, true]);
  expect(await next.flushQueue(ada.id)).toEqual({ saved: 1, failed: 0 });
  const { data } = await ada.client.from('expenses').select('id, receipt_path').throwOnError();
  expect(data).toEqual([{ id, receipt_path: `${houseId}/${id}.jpg` }]);
  expect([await next.readQueue(), disk.files.size]).toEqual([[], 0]);
});

test.each(['Ben', 'a stranger'])(
  'what is still being sent when its owner signs out waits for them, and never goes out as that of %s',
  async (who) => {
    const { id: houseId, people } = await newHouse('Ada', 'Ben');
    const [ada, ben] = people;
    const next = who === 'Ben' ? ben : (await newHouse('Cleo')).people[0];
    const app = startApp(newDisk(), { quality: 1 }, seededRandom(1).next);
    await signInTo(app, ada);
    const input = { ...taxi(houseId, ada), id: randomUUID() };
    const signInNext = () => signInTo(app, next).then(() => true);
    expect(await save(app, input, Buffer.from('photo').toString('base64'), signInNext)).toMatch(
      /^Saved offline/,
    );
    expect(await app.pendingExpenses(houseId, ada.id)).toMatchObject([{ payload: { id: input.id } }]);

    await signInTo(app, ada);
    expect(await app.flushQueue(ada.id)).toEqual({ saved: 1, failed: 0 });
    const { data } = await ben.client.from('expenses').select('id, created_by').throwOnError();
    expect(data).toEqual([{ id: input.id, created_by: ada.id }]);
  },
);

const taxi = (houseId: string, { id }: TestPerson) => ({
  houseId,
  payerId: id,
  createdBy: id,
  description: 'Taxi',
  amountCents: 900,
  expenseDate: today(),
  mode: 'equal' as const,
  splits: new Map([[id, 900]]),
  notify: false,
  atomic: true,
});

test('what the backend refuses waits for its owner to send it again or give it up', async () => {
  const { id: trip, people } = await newTrip('Ada');
  const [ada] = people;
  const [ben] = (await newHouse('Ben')).people;
  const disk = newDisk();
  const network = { quality: 1 };
  const app = startApp(disk, network, seededRandom(1).next);
  const expense = taxi(trip, ben);
  await signInTo(app, ben);
  network.quality = 0;
  const localUri = await app.keepPhotoOffline(Buffer.from('photo').toString('base64'), 'taxi');
  const [first] = [
    await app.enqueueExpense(expense, 'taxi', { localUri, path: `${trip}/taxi.jpg` }),
    await app.enqueueExpense(expense, 'taxi'),
    await app.enqueueExpense({ ...expense, description: 'Ferry' }, 'ferry'),
  ];
  expect(first.payload).toMatchObject({ id: expect.any(String), receiptPath: `${trip}/taxi.jpg` });
  // Ben is not on the trip yet.
  network.quality = 1;
  const flushes = [app.flushQueue(ben.id), app.flushQueue(ada.id)];
  expect(await Promise.all(flushes)).toEqual(Array(2).fill({ saved: 0, failed: 2 }));
  const failed = { attempts: 1, status: 'failed' };
  expect(await app.failedExpenses(ben.id)).toMatchObject([
    { ...failed, lastError: 'You’re no longer in that group, or have added 200 photos today.' },
    { ...failed, lastError: 'You are no longer in that group.' },
  ]);
  expect([await app.pendingExpenses(trip, ben.id), await app.failedExpenses(ada.id)]).toEqual([[], []]);
  expect(await app.flushQueue(ben.id)).toEqual({ saved: 0, failed: 0 });

  const { data } = await ada.client
    .from('houses')
    .select('invite_code')
    .eq('id', trip)
    .single()
    .throwOnError();
  await ask(ben, 'join_trip', { p_code: data.invite_code });
  await signInTo(app, ada);
  await app.retryPending('taxi', ada.id);
  expect(await app.pendingExpenses(trip, ben.id)).toMatchObject([{ id: 'taxi', attempts: 1 }]);
  await signInTo(app, ben);
  expect(await app.flushQueue()).toEqual({ saved: 1, failed: 0 });
  expect(disk.files.size).toBe(0);
  await app.discardPending('ferry');

  // A photo that the phone has lost holds nothing back.
  const lost = { localUri, path: `${trip}/bus.jpg` };
  await app.enqueueExpense({ ...expense, description: 'Bus' }, 'bus', lost);
  expect(await app.flushQueue()).toEqual({ saved: 1, failed: 0 });
  expect(await app.readQueue()).toEqual([]);
});
