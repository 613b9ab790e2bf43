import { trailForSend } from '@/core/diagnostics/trail';
import { isNetworkError } from '@/core/problems';
import { rilvaFetch } from './fetch';

const TABLE = 'https://x.test/rest/v1/expenses?select=*';
const TOKEN = 'https://x.test/auth/v1/token?grant_type=refresh_token';

test.each([
  [TABLE, 200, null],
  [TABLE, 401, null],
  [TABLE, 404, 'PATCH /rest/v1/expenses answered 404'],
  [TOKEN, 400, null],
  [TOKEN, 500, 'PATCH /auth/v1/token answered 500'],
  [TABLE, 'lost', 'PATCH /rest/v1/expenses failed to connect'],
  [TABLE, 'cancelled', null],
])('%s (%s) leaves %j in the trail', async (address, outcome, message) => {
  const before = trailForSend().length;
  const cancel = new AbortController();
  if (outcome === 'cancelled') cancel.abort();
  const failure = new TypeError('Network request failed');
  const answer =
    typeof outcome === 'number'
      ? new Response(null, { status: outcome, headers: { 'content-type': 'application/json' } })
      : null;
  jest.spyOn(globalThis, 'fetch').mockImplementation(async () => answer ?? Promise.reject(failure));

  const request = rilvaFetch(new URL(address), { method: 'PATCH', signal: cancel.signal });
  if (answer) expect(await request).toBe(answer);
  else await expect(request).rejects.toBe(failure);
  expect(
    trailForSend()
      .slice(before)
      .map(({ m }) => m),
  ).toEqual(message ? [message] : []);
});

test.each([
  [502, 'application/json', true],
  [503, 'text/html', true],
  [503, 'application/json; charset=utf-8', false],
  [403, 'text/html', false],
])('an answer %s with %s is lost: %s', async (status, type, isLost) => {
  const answer = new Response('…', { status, headers: { 'content-type': type } });
  jest.spyOn(globalThis, 'fetch').mockResolvedValue(answer);
  const outcome = await rilvaFetch(TABLE).catch((error) => error);
  expect(outcome === answer).toBe(!isLost);
  expect(isNetworkError(outcome)).toBe(isLost);
});
