import { createSessionFetch, LONGEST_ANSWER_MS, LONGEST_UPLOAD_MS } from './session-fetch';

const json = (body: object, status = 200) => new Response(JSON.stringify(body), { status });
const REST = 'https://hovi.example/rest/v1/expenses';

function setUp(answer: (token: string | null) => Response, renewed: string | null = 'new') {
  const sent: (string | null)[] = [];
  const renew = jest.fn(async (_refused: string) => renewed);
  const onRefusal = jest.fn();
  const send: typeof fetch = async (_input, init) => {
    const token = new Headers(init?.headers).get('Authorization');
    sent.push(token);
    return answer(token);
  };
  return { fetch: createSessionFetch({ send, renew, onRefusal }), sent, renew, onRefusal };
}
const signedIn = { method: 'POST', headers: { Authorization: 'Bearer old' }, body: '{}' };

test('a token that has run out by the backend’s clock is renewed, and the request goes out again', async () => {
  const { fetch, sent, renew } = setUp((token) =>
    token === 'Bearer new' ? json({ id: 1 }) : json({ code: 'PGRST303', message: 'JWT expired' }, 401),
  );
  expect(await (await fetch(REST, signedIn)).json()).toEqual({ id: 1 });
  expect(sent).toEqual(['Bearer old', 'Bearer new']);
  expect(renew).toHaveBeenCalledWith('old');
});

test('a request is repeated once at most, and never for another refusal', async () => {
  const dead = setUp(() => json({ code: 'PGRST303' }, 401));
  expect((await dead.fetch(REST, signedIn)).status).toBe(401);
  expect(dead.sent).toHaveLength(2);
  const nobody = setUp(() => json({ code: 'PGRST303' }, 401), null);
  expect((await nobody.fetch(REST, signedIn)).status).toBe(401);
  expect(nobody.sent).toHaveLength(1);
  const refused = setUp(() => json({ code: '42501' }, 403));
  expect(await (await refused.fetch(REST, signedIn)).json()).toEqual({ code: '42501' });
  expect([refused.sent.length, refused.onRefusal.mock.calls.length]).toEqual([1, 1]);
  // Nothing of the user's has changed where this app may not read any more.
  expect((await refused.fetch(REST, { method: 'GET' })).status).toBe(403);
  expect(refused.onRefusal).toHaveBeenCalledTimes(1);
});

test('what the database undid since somebody else was at it too goes out once more', async () => {
  const answers = [json({ code: '40P01' }, 500), json({ id: 1 })];
  const { fetch, sent } = setUp(() => answers.shift()!);
  expect(await (await fetch(REST, signedIn)).json()).toEqual({ id: 1 });
  expect(sent).toEqual(['Bearer old', 'Bearer old']);
  const broken = setUp(() => json({ code: 'XX000' }, 500));
  expect((await broken.fetch(REST, signedIn)).status).toBe(500);
  expect(broken.sent).toHaveLength(1);
});

test('a read whose answer got lost is asked for again, a write is not', async () => {
  const losing = (losses: number) =>
    setUp(() => {
      losses -= 1;
      if (losses >= 0) throw new TypeError('Network request failed');
      return json([]);
    });
  const read = losing(3);
  expect((await read.fetch(REST, { method: 'GET' })).ok).toBe(true);
  const offline = losing(5);
  await expect(offline.fetch(REST, { method: 'GET' })).rejects.toThrow('Network request failed');
  const write = losing(1);
  await expect(write.fetch(REST, signedIn)).rejects.toThrow('Network request failed');
  expect([read, offline, write].map(({ sent }) => sent.length)).toEqual([4, 4, 1]);
});

test.each([
  [REST, LONGEST_ANSWER_MS],
  ['https://hovi.example/auth/v1/token', LONGEST_ANSWER_MS],
  ['https://hovi.example/storage/v1/object/receipts/1.jpg', LONGEST_UPLOAD_MS],
])('a request that nobody answers fails after a while, and no longer waits: %s', async (address, ms) => {
  jest.useFakeTimers();
  let waits = true;
  const fetch = createSessionFetch({
    send: (_input, init) =>
      new Promise(() => {
        init?.signal?.addEventListener('abort', () => {
          waits = false;
        });
      }),
    renew: async () => null,
    onRefusal: () => {},
  });
  const answer = expect(fetch(address, signedIn)).rejects.toThrow('Network request timed out');
  jest.advanceTimersByTime(ms);
  await answer;
  expect(waits).toBe(false);
  jest.useRealTimers();
});

test('saves outlive a page that is closed, as many at a time as browsers let; reads do not', async () => {
  const sent: { lasts: boolean; answer: () => void }[] = [];
  const fetch = createSessionFetch({
    send: (_input, init) =>
      new Promise((resolve) => {
        sent.push({ lasts: init?.keepalive === true, answer: () => resolve(json([])) });
      }),
    renew: async () => null,
    onRefusal: () => {},
  });
  const receipt = { method: 'POST', body: 'x'.repeat(15_000) };
  const answered = (...requests: RequestInit[]) => {
    const answers = requests.map((request) => fetch(REST, request));
    for (const { answer } of sent) answer();
    return Promise.all(answers);
  };
  // A browser would not send the second receipt at all.
  await answered({ method: 'GET' }, receipt, receipt);
  await answered(receipt);
  expect(sent.map(({ lasts }) => lasts)).toEqual([false, true, false, true]);
});

test('how long a session lasts counts, not the time of day at which the backend says it ends', async () => {
  const { fetch } = setUp(() => json({ access_token: 'a', expires_in: 3600, expires_at: 1 }));
  const answer = await fetch('https://hovi.example/auth/v1/token?grant_type=refresh_token', signedIn);
  expect(await answer.json()).toEqual({ access_token: 'a', expires_in: 3600 });
});
