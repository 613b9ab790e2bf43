import { trailForSend } from '@/core/diagnostics/trail';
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
  const answer = typeof outcome === 'number' ? new Response(null, { status: outcome }) : null;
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
