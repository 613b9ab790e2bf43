import { fetchMyRequests, parseConfig, sendFeedback } from './client';
import { feedbackFloat, parseFloatSpot, snapFloat } from './launcher-place';
import { getReporterId, REPORTER_ID_KEY } from './reporter-id';

const report = { type: 'bug', message: ' It broke ', userAgent: 'Hovi 1', reporterId: 'r' } as const;
const answering = (status: number, body?: unknown) => {
  const bodies: Record<string, unknown>[] = [];
  const fetchImpl: typeof fetch = async (_, init) => {
    bodies.push(JSON.parse(String(init?.body ?? '{}')));
    return body === undefined ? new Response('<html>', { status }) : Response.json(body, { status });
  };
  return { bodies, fetchImpl, siteKey: 'site' };
};

test('a report says who sent it, once', async () => {
  const service = answering(200, { id: 'f', number: 7 });
  const user = { id: 'ada', email: ' ada@example.com ', name: ' ' };
  expect(await sendFeedback({ ...report, email: 'x@example.com', user, notify: true }, service)).toEqual({
    id: 'f',
    number: 7,
    status: 'new',
    updates_by_email: false,
  });
  await sendFeedback({ ...report, email: ' x@example.com ', notify: true, images: ['', 'aGk='] }, service);
  const both = {
    site_key: 'site',
    type: 'bug',
    message: 'It broke',
    page_url: 'Settings > Feedback',
    user_agent: 'Hovi 1',
    reporter_id: 'r',
  };
  expect(service.bodies).toEqual([
    { ...both, user: { id: 'ada', email: 'ada@example.com' }, notify: true },
    { ...both, email: 'x@example.com', images: [{ data: 'aGk=' }] },
  ]);
});

test.each([
  [429, { error: 'Slow down' }, 'You’ve sent a lot this hour. Try again a bit later.'],
  [400, { error: 'No such site' }, 'No such site'],
  [500, { error: ' ' }, 'Something went wrong. Try again in a moment.'],
  [502, undefined, 'Something went wrong. Try again in a moment.'],
])('an answer %i with %j reads %j', async (status, body, sentence) => {
  await expect(sendFeedback(report, answering(status, body))).rejects.toThrow(sentence);
});

const sized = (bytes: number) => Buffer.alloc(bytes).toString('base64');

test.each([
  [{ message: ' ok ' }, 'Write a few words first.'],
  [{ message: 'a'.repeat(4001) }, 'That’s too long — keep it under 4000 characters.'],
  [{ images: ['a', 'b', 'c', 'd'] }, 'Add up to 3 screenshots.'],
  [{ images: [sized(1_572_865)] }, 'One of the screenshots is too big. Try a different one.'],
  [{ message: 'a'.repeat(4000), images: [sized(1_572_864)] }, null],
])('a report is looked at before it is sent (%#)', async (fields, sentence) => {
  const service = answering(200, {});
  const sending = sendFeedback({ ...report, ...fields }, service);
  if (sentence) await expect(sending).rejects.toThrow(sentence);
  else await sending;
  expect(service.bodies).toHaveLength(sentence ? 0 : 1);
});

test('a service that does not answer, or not to the end, counts as out of reach', async () => {
  const silent: typeof fetch = (_, init) =>
    new Promise((_resolve, reject) => {
      init?.signal?.addEventListener('abort', () => reject(new Error('aborted')));
    });
  const endless: typeof fetch = async () => new Response(new ReadableStream());
  for (const fetchImpl of [silent, endless]) {
    const asking = fetchMyRequests('r', { siteKey: 'site', fetchImpl, timeoutMs: 10 });
    await expect(asking).rejects.toThrow('Couldn’t reach us. Check your connection and try again.');
  }
});

test.each([
  [{ screenshots: true, max_images: 7 }, { maxImages: 3 }],
  [{ screenshots: true, max_images: 2.9 }, { maxImages: 2 }],
  [
    { screenshots: 'yes', max_images: 2, ask_email: 'OFF', walls: 1 },
    { maxImages: 0, askEmail: false, walls: false },
  ],
  [
    { appearance: { radius: 'round', label: 'x'.repeat(60), position: 'top' } },
    { appearance: { label: 'x'.repeat(40), style: 'box', radius: 14, position: 'bottom-right' } },
  ],
  [
    null,
    { askEmail: true, appearance: { label: 'Feedback', style: 'box', radius: 0, position: 'bottom-right' } },
  ],
])('the configuration %j is read safely', (reply, config) => {
  expect(parseConfig(reply)).toMatchObject(config);
});

test.each([
  ['/trip/7?tab=1', false, { show: true, lift: 'fab' }],
  ['/talk', false, { show: true, lift: 'fab' }],
  ['/trip/', false, { show: true, lift: 'none' }],
  ['/travel/', false, { show: true, lift: 'button' }],
  ['/chat/7', false, { show: false, lift: 'none' }],
  ['/trip-comms?group=7', false, { show: false, lift: 'none' }],
  ['/hq/support', false, { show: true, lift: 'none' }],
  ['/hq/support/7', false, { show: false, lift: 'none' }],
  ['/send-feedback', false, { show: false, lift: 'none' }],
  ['/alerts', true, { show: false, lift: 'none' }],
])('on %s (keyboard %s) the launcher is %j', (path, keyboardOpen, place) => {
  expect(feedbackFloat({ path, keyboardOpen, siteKey: 'site' })).toEqual(place);
});

test('a dropped launcher settles at the nearer side within its bounds', () => {
  const drop = {
    x: 40,
    y: 100,
    pillW: 20,
    pillH: 20,
    screenW: 100,
    screenH: 500,
    minBottom: 50,
    maxBottom: 300,
  };
  expect(snapFloat(drop)).toEqual({ side: 'right', fromBottom: 300 });
  expect(snapFloat({ ...drop, x: 39, y: 490 })).toEqual({ side: 'left', fromBottom: 50 });
  expect(parseFloatSpot(JSON.stringify(snapFloat(drop)))).toEqual({ side: 'right', fromBottom: 300 });
  for (const text of [null, '{', '{"side":"top","fromBottom":1}', '{"side":"left","fromBottom":-1}']) {
    expect(parseFloatSpot(text)).toBeNull();
  }
});

test('the phone keeps one anonymous name, also for two who ask at once', async () => {
  const stored = new Map([[REPORTER_ID_KEY, `r_${'A'.repeat(32)}`]]);
  const storage = {
    getItem: async (key: string) => stored.get(key) ?? null,
    setItem: async (key: string, value: string) => void stored.set(key, value),
  };
  let made = 0;
  const bytes = () => {
    made += 1;
    return new Uint8Array(16).fill(made);
  };
  const ids = await Promise.all([getReporterId(storage, bytes), getReporterId(storage, bytes)]);
  expect([...ids, await getReporterId(storage, bytes)]).toEqual(Array(3).fill(`r_${'01'.repeat(16)}`));
});
