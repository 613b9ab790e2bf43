import { createAnalytics, type StatisticsClient } from './analytics';
import { isNewAccount, regionFromLocale, routePattern } from './names';
import { filterOutgoing, sanitizeProps } from './usage-events';

const ID = '0A1b2c3d-0000-4000-8000-000000000001';

test('only listed properties with fitting values are recorded', () => {
  expect(sanitizeProps('expense_deleted', { items: 1 })).toBeNull();
  expect(sanitizeProps('toString')).toBeNull();
  expect(sanitizeProps('signed_in')).toEqual({});
  const given = { kind: 'iou', split: 'thirds', house_id: ID, trip_id: null, items: 1000, name: 'Ada' };
  expect(sanitizeProps('expense_added', given)).toEqual({ kind: 'iou', house_id: ID, items: 1000 });
  for (const items of [1001, 2.5, -1, '3', Number.NaN]) {
    expect(sanitizeProps('expense_added', { items, house_id: `${ID}0` })).toEqual({});
  }
});

test('whatever the client kit adds is taken out before it leaves the phone', () => {
  const properties = {
    $os_name: 'Android',
    $locale: 'en-AU',
    $set: { email: 'ada@example.com' },
    country: 'AU',
    version: '1.0.0',
    url: 'hovi://join/ABC',
  };
  const opened = { event: 'Application Opened', properties, $set: { name: 'Ada' }, $set_once: {}, uuid: 'u' };
  expect(filterOutgoing(opened, true)).toEqual({
    event: 'Application Opened',
    uuid: 'u',
    properties: { $os_name: 'Android', country: 'AU', version: '1.0.0', $geoip_disable: true },
  });
  expect(
    filterOutgoing(
      { event: 'signed_in', properties: { method: 'google', country: 'au', version: '1' } },
      true,
    ),
  ).toEqual({ event: 'signed_in', properties: { method: 'google', $geoip_disable: true } });
  expect(filterOutgoing(opened, false)).toBeNull();
  expect(filterOutgoing({ event: '$autocapture' }, true)).toBeNull();
});

test.each([
  [['(tabs)', 'index'], '/index'],
  [['expense-view', '[id]'], '/expense-view/[id]'],
  [['[[...rest]]', '+not-found'], '/[[...rest]]/+not-found'],
  [['join', 'AB12CD', '7f3a9c'], '/join/[param]/[param]'],
  [[], '/'],
])('the screen %j is named %s', (segments, name) => {
  expect(routePattern(segments)).toBe(name);
});

test.each([
  ['en-AU', 'AU'],
  ['en_au', 'AU'],
  ['zh-Hant-TW', 'TW'],
  ['en', null],
  ['es-419', null],
  [null, null],
])('the region of %s is %s', (locale, region) => {
  expect(regionFromLocale(locale)).toBe(region);
});

test.each([
  ['2026-01-01T00:00:00.001Z', true],
  ['2026-01-01T00:00:00.000Z', false],
  ['2026-01-01T00:01:59.999Z', true],
  ['yesterday', false],
  [undefined, false],
])('an account made at %s and signed in a minute after midnight is new: %s', (created_at, isNew) => {
  expect(isNewAccount({ created_at, last_sign_in_at: '2026-01-01T00:01:00.000Z' })).toBe(isNew);
});

describe('consent', () => {
  function setUp(stored: string | null, projectKey = 'key') {
    const sent: string[] = [];
    const saved: string[] = [];
    const log = (name: string) => (detail?: unknown) => {
      sent.push(
        [name, typeof detail === 'object' ? JSON.stringify(detail) : detail].filter(Boolean).join(' '),
      );
      throw new Error('The kit fails at everything, and nobody notices.');
    };
    const client: StatisticsClient = {
      capture: log('capture'),
      screen: log('screen'),
      identify: log('identify'),
      reset: log('reset'),
      register: log('register'),
      optIn: log('optIn'),
      optOut: log('optOut'),
    };
    const makeClient = jest.fn((_key: string, _sendingAllowed: () => boolean) => client);
    const analytics = createAnalytics({
      projectKey,
      makeClient,
      readChoice: async () => stored,
      writeChoice: async (choice) => void saved.push(choice),
      region: () => 'AU',
    });
    return { analytics, sent, saved, makeClient };
  }
  const opening = ['optIn', 'register {"country":"AU"}'];

  test('what happens before the choice is known waits, up to fifty calls', async () => {
    const { analytics, sent } = setUp(null);
    analytics.setUser('ada');
    analytics.track('nothing_known');
    for (let index = 0; index < 51; index += 1) analytics.screen(`/${index}`);
    expect(sent).toEqual([]);
    await analytics.start();
    expect(sent).toEqual([
      ...opening,
      'identify ada',
      ...Array.from({ length: 50 }, (_, index) => `screen /${index}`),
    ]);
  });

  test('a stored "off" drops what waited and makes no client', async () => {
    const { analytics, sent, makeClient } = setUp('off');
    analytics.screen('/home');
    await analytics.start();
    analytics.screen('/house');
    expect(makeClient).not.toHaveBeenCalled();
    await analytics.setEnabled(true);
    expect(sent).toEqual(opening);
  });

  test('the user decides at once, also before the stored choice is read', async () => {
    const { analytics, sent, saved, makeClient } = setUp('on');
    const told = jest.fn();
    analytics.subscribe(told);
    const starting = analytics.start();
    await analytics.setEnabled(false);
    await starting;
    expect(analytics.isEnabled()).toBe(false);
    await analytics.setEnabled(true);
    const sendingAllowed = makeClient.mock.calls[0]![1];
    expect(sendingAllowed()).toBe(true);
    await analytics.setEnabled(false);
    expect(sendingAllowed()).toBe(false);
    analytics.screen('/home');
    await analytics.setEnabled(true);
    expect(sent).toEqual([...opening, 'optOut', 'optIn']);
    expect(saved).toEqual(['off', 'on', 'off', 'on']);
    expect(told).toHaveBeenCalledTimes(4);
  });

  test('a user who signs out and in again is identified anew', async () => {
    const { analytics, sent } = setUp(null);
    await analytics.start();
    for (const user of ['ada', 'ada', null, null, 'ada']) analytics.setUser(user);
    analytics.screen('/home');
    expect(sent).toEqual([...opening, 'identify ada', 'reset', opening[1], 'identify ada', 'screen /home']);
  });

  test('without a project key the choice is kept and nothing is sent', async () => {
    const { analytics, saved, makeClient } = setUp(null, ' ');
    await analytics.start();
    analytics.screen('/home');
    await analytics.setEnabled(false);
    expect([analytics.configured, analytics.isEnabled(), saved]).toEqual([false, false, ['off']]);
    expect(makeClient).not.toHaveBeenCalled();
  });
});
