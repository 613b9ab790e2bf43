import { act, renderHook } from '@testing-library/react-native';
import { router, useGlobalSearchParams, usePathname } from 'expo-router';
import { AppState } from 'react-native';
import { markRead } from '@/core/inbox/notifications';
import { type SessionContextValue, useSession } from '@/core/session/session-provider';
import { followPushes, lastPushTap, type PushTap } from '@/platform/push';
import { pushAskDeferred } from './push-ask';
import { registerForPush } from './registration';
import { REGISTER_AFTER_MS, usePushRegistration } from './use-push-registration';

jest.mock('@/core/session/session-provider', () => ({ useSession: jest.fn() }));
jest.mock('@/core/backend/client', () => ({ supabase: {} }));
jest.mock('@/core/flags/houseless', () => ({ useHouseless: () => true }));
jest.mock('@/core/inbox/notifications', () => ({ markRead: jest.fn(async () => {}) }));
jest.mock('./push-ask', () => ({ pushAskDeferred: jest.fn(async () => false) }));
jest.mock('./registration', () => ({
  registerForPush: jest.fn(),
  retryPendingUnregister: jest.fn(async () => {}),
}));
jest.mock('@/platform/push', () => ({
  followPushes: jest.fn(() => () => {}),
  lastPushTap: jest.fn(() => null),
  clearLastPushTap: jest.fn(async () => {}),
}));

const register = jest.mocked(registerForPush);
const NOTICE = '11111111-1111-4111-8111-111111111111';

let session: SessionContextValue;
const nobody = { session: null, profile: null, house: null, loading: false, refreshHouse: async () => {} };
const ada = { ...nobody, session: { user: { id: 'ada' } }, profile: { onboarding_seen: true } };

let hook: Awaited<ReturnType<typeof renderHook<void, undefined>>>;
async function be(who: object): Promise<void> {
  session = who as SessionContextValue;
  if (hook) await hook.rerender(undefined);
  else hook = await renderHook(() => usePushRegistration());
  await pass(REGISTER_AFTER_MS + 600);
}
const pass = (ms: number) => act(async () => void (await jest.advanceTimersByTimeAsync(ms)));
const phone = () => jest.mocked(followPushes).mock.lastCall![0];
const tap = (pressed: PushTap) => act(async () => phone().onTap(pressed));
const comeBack = () =>
  act(async () => {
    for (const [event, listener] of foreground.mock.calls) if (event === 'change') listener('active');
  });
const foreground = jest.spyOn(AppState, 'addEventListener');
const prompts = () => register.mock.calls.map(([userId, options]) => [userId, options?.prompt]);

jest.mocked(useSession).mockImplementation(() => session);

beforeEach(() => {
  jest.useFakeTimers();
  jest.clearAllMocks();
  register.mockResolvedValue({ token: 'token' });
  foreground.mockReturnValue({ remove: () => {} });
  jest.mocked(usePathname).mockReturnValue('/activity');
});
afterEach(async () => {
  await hook.unmount();
  hook = undefined as never;
  jest.useRealTimers();
});

test('the phone is registered for whoever signs in, also for the same person again', async () => {
  await be(nobody);
  expect(register).not.toHaveBeenCalled();
  await be(ada);
  await comeBack();
  await be(nobody);
  await be(ada);
  expect(prompts()).toEqual([
    ['ada', true],
    ['ada', true],
  ]);
  await act(async () => phone().onToken('first'));
  await act(async () => phone().onToken('first'));
  expect(register).toHaveBeenCalledTimes(2);
  await act(async () => phone().onToken('second'));
  expect(register).toHaveBeenCalledTimes(3);
});

test('a refusal is not followed by the same question, but by what the phone’s settings say later', async () => {
  register.mockResolvedValue({ token: null, reason: 'denied' });
  await be(ada);
  await comeBack();
  expect(prompts()).toEqual([
    ['ada', true],
    ['ada', false],
  ]);
});

test('nobody is asked while the question is put off', async () => {
  jest.mocked(pushAskDeferred).mockResolvedValueOnce(true);
  await be(ada);
  expect(prompts()).toEqual([['ada', false]]);
});

test('the notification that started the app opens once, when first run is over', async () => {
  const pressed = { id: 'one', path: `/expense-view/${NOTICE}`, notificationId: NOTICE };
  jest.mocked(lastPushTap).mockReturnValueOnce(pressed);
  await be({ ...ada, house: { id: 'house' }, profile: { onboarding_seen: false } });
  await tap(pressed);
  expect(router.push).not.toHaveBeenCalled();
  await be({ ...ada, house: { id: 'house' } });
  expect(jest.mocked(router.push).mock.calls).toEqual([[pressed.path]]);
  expect(jest.mocked(markRead).mock.calls).toEqual([[NOTICE]]);
});

test.each([
  ['what is the house’s, for somebody without one', '/settle', '/'],
  ['a place that notifications do not lead to', '/security', '/inbox'],
  ['no place', undefined, '/inbox'],
])('a press that leads to %s', async (_, path, opened) => {
  await be(ada);
  await tap({ id: 'one', path });
  await pass(20);
  expect(jest.mocked(router.push).mock.calls).toEqual([[opened]]);
});

test('a press that leads to the page in front tells that page what to show', async () => {
  jest.mocked(usePathname).mockReturnValue('/trip/t');
  await be(ada);
  await tap({ id: 'one', path: `/trip/${NOTICE}?tab=comms` });
  await pass(20);
  expect(router.push).toHaveBeenCalledTimes(1);
  jest.mocked(usePathname).mockReturnValue(`/trip/${NOTICE}`);
  await be({ ...ada });
  await tap({ id: 'two', path: `/trip/${NOTICE}?tab=comms` });
  await pass(20);
  expect(router.push).toHaveBeenCalledTimes(1);
  expect(jest.mocked(router.setParams).mock.calls).toEqual([[{ tab: 'comms' }]]);
});

test.each([
  ['/trip-comms', 'tab=comms'],
  ['/checklist-item', `tab=checklist&item=${NOTICE}`],
])('a press that leads to what is open over a trip’s page opens no second %s', async (shown, query) => {
  jest.mocked(usePathname).mockReturnValue(shown);
  jest.mocked(useGlobalSearchParams).mockReturnValue({ group: NOTICE, item: NOTICE });
  await be(ada);
  await tap({ id: 'one', path: `/trip/${NOTICE}?${query}` });
  await pass(20);
  expect(router.push).not.toHaveBeenCalled();
});
