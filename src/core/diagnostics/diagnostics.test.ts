/*
 * Checks the diagnostics code from the text rules up to the sending loop. The first tests feed
 * strings to `scrub` and `requestPath`; the next runs a browser crash kit whose transport collects
 * reports in an array. The trail tests pass explicit times, so windows and repeats are checked to
 * the millisecond without waiting. The last test drives `startRilvaReporting` with a hand-held
 * clock, timer and fetch, and follows one wall from queue to delivery.
 */
import * as kit from '@sentry/browser';
import { tidyReport, tidyStep } from './crash-notes';
import { startRilvaReporting } from './reporting';
import { requestPath, scrub } from './scrub';
import { createRilvaTrail, M_MAX, TRAIL_WINDOW_MS, WALL_REPEAT_MS, WALLS_QUEUE_MAX } from './trail';

const UUID = '0a1b2c3d-0000-4000-8000-000000000001';

// The order of the rules shows in the second row: were long numbers replaced before ids, the last
// twelve digits of the UUID would become [n] and the id rule would no longer match. In the last
// row, 12 and 345 stay because a plain number needs six digits to be replaced.
test.each([
  ['Ada <ada.l@example.com> owes $1,234.50', 'Ada <[email]> owes [amount]'],
  [`no house ${UUID} for 1234567`, 'no house [id] for [n]'],
  ['Authorization: Bearer abc.def', 'Authorization: Bearer [token]'],
  ['jwt eyJhbGciOi.eyJzdWIiOi.c2ln', 'jwt [token]'],
  ['key sk_abcdefgh12345 of deadbeefdeadbeef1', 'key [id] of [id]'],
  ['12 of 345 rows', '12 of 345 rows'],
])('%j is kept as %j', (text, kept) => {
  expect(scrub(text)).toBe(kept);
});

// An address without a path gives "/", and one without a scheme gets a leading slash. The file
// name with .jpg still becomes :id, since four digits in a row are enough.
test.each([
  ['https://x.test/rest/v1/rpc/create_expense?select=*', '/rest/v1/rpc/create_expense'],
  [`https://x.test/storage/v1/object/receipts/${UUID}/${UUID}.jpg`, '/storage/v1/object/receipts/:id/:id'],
  ['https://x.test', '/'],
  ['invite/ada%40example.com#top', '/invite/:id'],
])('%j is named %j', (address, path) => {
  expect(requestPath(address)).toBe(path);
});

test('crash reports and traces name requests and pages by their paths alone', async () => {
  const page = { href: 'https://hovi.test/join?code=SECRET', protocol: 'https:' };
  const document = { addEventListener() {}, referrer: page.href };
  // The stub has to be in place before the kit starts, because the kit wraps the global fetch that
  // it finds.
  const fetch = async () => new Response('{}');
  Object.assign(globalThis, { location: page, document, fetch });
  const sent: unknown[] = [];
  const client = kit.init({
    dsn: 'https://key@reports.test/1',
    transport: (options) =>
      kit.createTransport(options, async ({ body }) => {
        sent.push(body);
        return {};
      }),
    tracesSampleRate: 1,
    defaultIntegrations: false,
    integrations: [kit.breadcrumbsIntegration({ dom: false }), kit.httpContextIntegration()],
    beforeBreadcrumb: tidyStep,
    beforeSend: tidyReport,
    beforeSendTransaction: tidyReport,
  });
  kit.instrumentOutgoingRequests(client!, { traceXHR: false });
  // The request runs inside the span, so the trace times it, and before the exception, so it is
  // also a step in the crash report.
  await kit.startSpan({ name: 'Home' }, () => globalThis.fetch('https://maps.test/search?q=12+Wattle+St'));
  kit.captureException(new Error('No house'));
  await kit.flush();
  // One is the trace of "Home", the other the error.
  expect(sent).toHaveLength(2);
  for (const report of sent) expect(report).toMatch('/search"');
  // SECRET sits in the page address and also in the referrer, which goes because `tidyReport`
  // keeps no header but User-Agent.
  expect(sent.join()).not.toMatch(/Wattle|SECRET/);
});

test('the trail keeps what happened lately, in order, with repeats counted', () => {
  const trail = createRilvaTrail();
  trail.rilvaPage('/home', 1000);
  trail.rilvaError(new Error('No $5 left'), undefined, 2000);
  trail.rilvaError(new Error('No $7 left'), undefined, 3000);
  trail.rilvaRequest('post', 'https://x.test/rest/v1/expenses?id=1', 404, undefined, 4000);
  // Blank text adds no entry; the match below would fail on a fifth one.
  trail.rilvaWall('   ', undefined, 5000);
  const sent = trail.trailForSend(6000);
  expect(sent).toMatchObject([
    { t: 1000, k: 'page', m: '/home' },
    // The stacks differ, so these are two.
    { t: 2000, k: 'error', m: 'Error: No [amount] left', u: '/home' },
    { t: 3000 },
    { t: 4000, k: 'request', m: 'POST /rest/v1/expenses answered 404', s: 404 },
  ]);

  // Only neighbours are merged: the last "a" comes after "b" and starts an entry of its own.
  const texts = createRilvaTrail();
  for (const text of ['a', 'a', 'b', 'a']) texts.rilvaWall(text, '/x', 10);
  expect(texts.trailForSend(20).map(({ m, n }) => [m, n])).toEqual([
    ['a', 2],
    ['b', undefined],
    ['a', undefined],
  ]);
  // The window now starts at 11, so the entries from 10 drop out. The text of 301 characters is
  // cut to 299 and an ellipsis, 300 in all.
  texts.rilvaWall('c'.repeat(M_MAX + 1), '/x', TRAIL_WINDOW_MS + 11);
  const [only, ...rest] = texts.trailForSend(TRAIL_WINDOW_MS + 11);
  expect([only!.m, rest.length]).toEqual([`${'c'.repeat(M_MAX - 1)}…`, 0]);
});

test('the same problem is told once in ten minutes, for each screen', () => {
  const trail = createRilvaTrail();
  trail.rilvaWall('No room', '/a', 0);
  // One millisecond too early, so it is muted. It does not restart the ten minutes either, or the
  // call at exactly `WALL_REPEAT_MS` would be muted too.
  trail.rilvaWall('No room', '/a', WALL_REPEAT_MS - 1);
  trail.rilvaWall('No room', '/b', 1);
  trail.rilvaWall('No room', '/a', WALL_REPEAT_MS);
  expect(trail.queued().map(({ u }) => u)).toEqual(['/a', '/b', '/a']);
  trail.setWallsOn(false);
  trail.rilvaWall('Another', '/a', 2);
  expect(trail.queued()).toEqual([]);
});

test('walls that did not get through are sent again, and none that came meanwhile is lost', async () => {
  const trail = createRilvaTrail();
  // Each index makes a different text; a repeated one would be muted and never reach the queue.
  const tell = (count: number, from = 0) => {
    for (let index = from; index < from + count; index += 1) trail.rilvaWall(`wall ${index}`, '/a', 0);
  };
  // Status 0 plays a lost connection. `meanwhile` runs inside the fetch, while the batch is still
  // under way.
  const send = (status: number, meanwhile = () => {}) =>
    trail.flushWalls({
      reporterId: 'r',
      siteKey: 's',
      fetchImpl: async () => {
        meanwhile();
        if (!status) throw new TypeError('Network request failed');
        return new Response(null, { status });
      },
    });
  tell(12);
  for (const status of [0, 429, 500]) await send(status);
  expect(trail.queued()).toHaveLength(12);
  // The queue overflows while the request runs: what is dropped from it must not be counted off again.
  await send(400, () => tell(WALLS_QUEUE_MAX, 100));
  // The 30 new walls push out all 12 old ones. Status 400 then removes the ten that were sent,
  // none of which is still queued, so 30 stay; removing by position would leave 20.
  expect(trail.queued()).toHaveLength(WALLS_QUEUE_MAX);
  await send(200);
  expect(trail.queued()).toHaveLength(WALLS_QUEUE_MAX - 10);
});

test('walls wait for the service to say that it wants them', async () => {
  const trail = createRilvaTrail();
  const asked: string[] = [];
  let answer: () => Response = () => new Response(null, { status: 500 });
  let now = 0;
  let tick = () => {};
  // A real pause of 5 ms, in which the promises started by a tick can finish.
  const settled = () => new Promise((resolve) => setTimeout(resolve, 5));
  const stop = startRilvaReporting({
    trail,
    siteKey: 'site',
    getReporterId: async () => 'r',
    now: () => now,
    every: (run) => {
      tick = run;
      return () => {};
    },
    fetchImpl: async (address) => {
      asked.push(String(address).replace(/\?.*/, ''));
      return answer();
    },
  });
  const pass = async (ms: number) => {
    now += ms;
    tick();
    await settled();
  };
  await settled();
  trail.rilvaWall('No room', '/a');
  // Only 5 seconds after the first question, so nothing is asked. At 60 seconds the service is
  // asked again and says yes, and the tick at 65 seconds sends the wall.
  await pass(5000);
  answer = () => Response.json({ walls: true });
  await pass(55_000);
  await pass(5000);
  expect(asked).toEqual(['/v1/config', '/v1/config', '/v1/walls']);
  expect(trail.queued()).toEqual([]);
  stop();
  trail.rilvaWall('No door', '/a');
  // The stubbed timer cannot be cancelled, so `tick` still runs here with a wall waiting; the
  // stopped flag alone keeps it from sending.
  await pass(60_000);
  expect(asked).toHaveLength(3);
});
