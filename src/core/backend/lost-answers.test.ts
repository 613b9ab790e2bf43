jest.mock('./client', () => ({}));

import { doneOnce, isStoredAlready, underKeptId } from './lost-answers';

const lost = new TypeError('Failed to fetch');
const refusal = { code: 'WE007', message: 'This is someone else’s expense.' };

test('a lost answer keeps the id for the same content, until it is stored', async () => {
  const sent: string[] = [];
  const send = (text: string, failure?: unknown) =>
    underKeptId(['comment', text], async (id) => {
      sent.push(id);
      if (failure) throw failure;
    }).catch(() => {});

  await send('Hello', lost);
  await send('Hello there');
  await send('Hello', refusal);
  await send('Hello');
  await send('Hello', refusal);
  await send('Hello');
  const [first, other, retry, again, fresh, afterRefusal] = sent;
  expect([retry, again]).toEqual([first, first]);
  expect(new Set([first, other, fresh, afterRefusal]).size).toBe(4);
});

test('what is changed after a lost answer is stored once, also when it is changed back', async () => {
  const everSent = new Set<string>();
  const stored = new Map<string, string>();
  const form = {};
  const send = (text: string, losing?: 'save' | 'taking back') =>
    underKeptId(
      text,
      async (id) => {
        // The backend knows an id again, also of what has been taken back.
        if (!everSent.has(id)) stored.set(id, text);
        everSent.add(id);
        if (losing === 'save') throw lost;
      },
      {
        form,
        takeBack: async (id) => {
          stored.delete(id);
          if (losing === 'taking back') throw lost;
        },
        nothingThere: 'WD001',
      },
    ).catch(() => {});

  await send('Milk', 'save');
  await send('Oat milk', 'taking back');
  await send('Milk');
  expect([...stored.values()]).toEqual(['Milk']);
});

test('a step whose answer got lost is tried again, and counts as done when it is refused then', async () => {
  const answers = [refusal, lost, refusal, refusal, lost, lost, refusal, refusal];
  const run = () => doneOnce('remind Ben', [refusal.code], () => Promise.reject(answers.shift()));
  const outcomes: unknown[] = [];
  while (answers.length) outcomes.push(await run().catch((error) => error));
  expect(outcomes).toEqual([refusal, null, refusal, lost, null, refusal]);
});

test('the same text sent twice at once is stored twice', async () => {
  const ids = await Promise.all([1, 2].map(() => underKeptId('Milk', async (id) => id)));
  expect(new Set(ids).size).toBe(2);
});

test.each([
  ['duplicate key value violates unique constraint "house_alerts_pkey"', true],
  ['duplicate key value violates unique constraint "absences_one_open"', false],
  ['That expense is stored already.', true],
])('%s: stored by an earlier try: %s', (message, stored) => {
  expect(isStoredAlready({ code: '23505', message })).toBe(stored);
});
