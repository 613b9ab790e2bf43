/*
 * Runs push registration against a real local backend, with the phone, its keychain and the
 * network replaced by objects that the tests change. Registering ties the phone's token to a user
 * in push_tokens and leaves a binding in the keychain; unregistering removes both, and a retry
 * finishes what a lost network left undone. The tests look at both places, since the binding must
 * outlive a failed attempt.
 */
import { waitFor } from '@testing-library/react-native';
import { supabase } from '@/core/backend/client';
import { sessionEnded } from '@/core/session/session-end';
import { signOut } from '@/core/session/sign-out';
import { newAppUser, signInApp } from '@/core/testing';
import { ask, refusal } from '../../../local/household';
import { newPerson, service } from '../../../local/testing';
import { registerForPush, retryPendingUnregister, unregisterPush } from './registration';

/**
 * The names begin with "mock" because Jest moves jest.mock above the other code and lets its
 * factories refer to outside variables with that prefix. The fakes read the fields when called, so
 * a test can change them at any time.
 */
const mockPhone = {
  isDevice: true,
  projectId: 'project' as string | null,
  permission: { granted: true, canAskAgain: true },
  answer: { granted: true, canAskAgain: true },
  asked: 0,
  token: 'token',
};
const mockNetwork = { up: true };
const mockKeys = new Map<string, string>();

jest.mock('@/platform/push', () => ({
  pushesSupported: true,
  canReceivePushes: () => mockPhone.isDevice,
  pushProjectId: () => mockPhone.projectId,
  // The push service is a network too.
  getPushToken: async () => {
    if (!mockNetwork.up) throw new Error('No network');
    return mockPhone.token;
  },
  readPushPermission: async () => mockPhone.permission,
  askPushPermission: async () => {
    mockPhone.asked += 1;
    return mockPhone.answer;
  },
  createPushChannel: async () => {},
  setBadge: async () => {},
  dismissDeliveredPushes: async () => {},
  showPushesWhileOpen: () => {},
}));
jest.mock('@/platform/keychain', () => ({
  keychain: {
    get: async (key: string) => mockKeys.get(key) ?? null,
    set: async (key: string, value: string) => void mockKeys.set(key, value),
    remove: async (key: string) => void mockKeys.delete(key),
  },
}));
jest.mock('@/core/backend/fetch', () => ({
  // Offline it fails with a TypeError, as the real fetch does when there is no network.
  rilvaFetch: async (...request: Parameters<typeof fetch>) => {
    if (mockNetwork.up) return fetch(...request);
    throw new TypeError('Network request failed');
  },
}));

const BINDING = 'hovi.push.binding';
const usual = { ...mockPhone };
// A fresh token for each test keeps rows left by earlier ones out of holder's answer. The keychain
// and the network switch are not reset, so a test that goes offline has to turn the network on
// again.
beforeEach(() => Object.assign(mockPhone, usual, { asked: 0, token: `token ${Math.random()}` }));
beforeAll(() => {
  jest.spyOn(console, 'error').mockImplementation(() => {});
  jest.spyOn(console, 'warn').mockImplementation(() => {});
});

/**
 * Gives a list, so that no holder and two holders both show up in a comparison. It reads through
 * the service client and not as the signed-in user.
 */
const holder = async () => {
  const { data } = await service()
    .from('push_tokens')
    .select('user_id')
    .eq('token', mockPhone.token)
    .throwOnError();
  return data.map(({ user_id }) => user_id);
};

// The last column counts how often the phone's question was shown: once when it may ask and is
// refused, otherwise not at all.
test.each([
  ['on an emulator', { isDevice: false }, {}, 'simulator', 0],
  [
    'when refused',
    { permission: { granted: false, canAskAgain: true }, answer: { granted: false } },
    {},
    'denied',
    1,
  ],
  [
    'when it may not ask',
    { permission: { granted: false, canAskAgain: true } },
    { prompt: false },
    'denied',
    0,
  ],
  ['when asking is over', { permission: { granted: false, canAskAgain: false } }, {}, 'denied', 0],
  ['without a push project', { projectId: null }, {}, 'unsupported', 0],
])('no pushes %s', async (_, phone, options, reason, asked) => {
  Object.assign(mockPhone, phone);
  expect(await registerForPush('ada', options)).toEqual({ token: null, reason });
  expect(mockPhone.asked).toBe(asked);
});

test('the phone belongs to whoever registered last', async () => {
  const ada = await newAppUser('Ada');
  expect(await registerForPush(ada.id)).toEqual({ token: mockPhone.token });
  expect(await holder()).toEqual([ada.id]);
  const ben = await newAppUser('Ben');
  await registerForPush(ben.id);
  expect(await holder()).toEqual([ben.id]);
  expect(await unregisterPush()).toBe(true);
  expect([await holder(), mockKeys.has(BINDING)]).toEqual([[], false]);
});

test('an unbinding that the network cut short is finished by the next start', async () => {
  const ada = await newAppUser('Ada');
  await registerForPush(ada.id);
  mockNetwork.up = false;
  await signOut();
  // The binding stays while the backend still holds the row, as it is what the retry has to go by.
  expect(mockKeys.has(BINDING)).toBe(true);
  expect(await holder()).toEqual([ada.id]);
  mockNetwork.up = true;
  await retryPendingUnregister();
  expect(await holder()).toEqual([]);
  expect(mockKeys.has(BINDING)).toBe(false);
});

test('whoever signs in again keeps the pushes, and the next person gets none of the last one', async () => {
  const ada = await newPerson('Ada');
  await signInApp(ada);
  await registerForPush(ada.id);
  mockNetwork.up = false;
  await unregisterPush();
  mockNetwork.up = true;
  // Ada is still signed in, so the retry keeps the token with her. After Ben signs in, the same
  // call removes it.
  await retryPendingUnregister();
  expect(await holder()).toEqual([ada.id]);
  await newAppUser('Ben');
  await retryPendingUnregister();
  expect(await holder()).toEqual([]);
});

test('a session takes its pushes along wherever it is ended from, and its phone gets none again', async () => {
  const ada = await newAppUser('Ada');
  const lost = { p_token: `lost ${mockPhone.token}`, p_platform: 'android' };
  await ask(ada, 'register_push_token', lost);
  await registerForPush(ada.id);
  // Ends Ada's other sessions and keeps this one, so the lost phone's token goes and the current
  // one stays.
  await supabase.auth.signOut({ scope: 'others' });
  const { data } = await service().from('push_tokens').select('token').eq('user_id', ada.id).throwOnError();
  expect(data).toEqual([{ token: mockPhone.token }]);
  // 23503 is PostgreSQL's code for a broken foreign key: the ended session cannot register its
  // phone again.
  expect(await refusal(ask(ada, 'register_push_token', lost))).toBe('23503');
  sessionEnded();
  // sessionEnded is not awaited, so the row's removal is polled for.
  await waitFor(async () => expect(await holder()).toEqual([]));
});
