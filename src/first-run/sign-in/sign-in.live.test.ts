/*
 * Runs the Google and Apple sign-in functions through the real Supabase client against a local
 * backend, with the platform choosers, the statistics and `rilvaWall` mocked. Each test sets what
 * the chooser answers, signs in, and compares the result with the session or the profile row. The
 * session and `globalThis.fetch` are shared between tests, so both are put back after each one.
 */
import { randomUUID } from 'node:crypto';
import { supabase } from '@/core/backend/client';
import { rilvaWall } from '@/core/diagnostics/trail';
import { trackSignIn } from '@/core/statistics/usage-statistics';
import { signOutApp } from '@/core/testing';
import { askApple } from '@/platform/apple-sign-in';
import { askGoogle } from '@/platform/google-sign-in';
import { localTest } from '../../../local/local-test';
import { idTokenFor } from '../../../local/testing';
import { signInWithApple } from './apple';
import { signInWithGoogle } from './google';

// Jest hoists these calls above the imports, so the sign-in modules already load with the mocks.
jest.mock('@/platform/google-sign-in', () => ({ askGoogle: jest.fn() }));
jest.mock('@/platform/apple-sign-in', () => ({ askApple: jest.fn() }));
jest.mock('@/core/statistics/usage-statistics', () => ({ trackSignIn: jest.fn() }));
// The rest of the module stays real; only `rilvaWall` is replaced, so that its calls can be
// checked.
jest.mock('@/core/diagnostics/trail', () => ({
  ...jest.requireActual('@/core/diagnostics/trail'),
  rilvaWall: jest.fn(),
}));

jest.mock('@/platform/random', () => ({ randomUuid: () => 'nonce', sha256: async () => 'hash' }));

const chooser = jest.mocked(askGoogle);
/**
 * A random address for each call gives each token an account of its own, so profiles left by
 * earlier runs can't interfere.
 */
const newToken = (name: string) => idTokenFor(name, `${randomUUID()}@example.com`);
const userId = async () => (await supabase.auth.getSession()).data.session?.user.id ?? null;

const network = globalThis.fetch;
/** Cuts the line for the next requests for a session. */
function loseRequests(count: number): jest.Mock {
  const lost = jest.fn();
  globalThis.fetch = (async (input, init) => {
    // Only token requests are counted and lost. With a count of 1 the first throws and the second
    // finds one call recorded, so it reaches the network.
    if (!String(input).includes('/token?') || lost.mock.calls.length >= count) return network(input, init);
    lost();
    throw new TypeError('Network request failed');
  }) as typeof fetch;
  return lost;
}

beforeEach(() => {
  // This forgets calls but keeps implementations, so each test sets the chooser's answer itself.
  jest.clearAllMocks();
  // The client prints every request that it loses.
  jest.spyOn(console, 'error').mockImplementation(() => {});
});
afterEach(async () => {
  // The network comes back first, so that the sign-out doesn't run through a cut line.
  globalThis.fetch = network;
  await signOutApp();
});

localTest('a chosen account is signed in, also when the first request is lost', async () => {
  chooser.mockResolvedValue({ idToken: await newToken('Maya') });
  const lost = loseRequests(1);
  expect(await signInWithGoogle()).toEqual({ ok: true });
  expect(lost).toHaveBeenCalledTimes(1);
  const { data } = await supabase
    .from('profiles')
    .select('name')
    .eq('id', (await userId())!);
  expect(data).toEqual([{ name: 'Maya' }]);
  expect(trackSignIn).toHaveBeenCalledWith('google', expect.objectContaining({ id: await userId() }));
});

localTest('a line that stays cut, a refusal and a broken chooser are told, and sign nobody in', async () => {
  chooser.mockResolvedValue({ idToken: await newToken('Maya') });
  const lost = loseRequests(2);
  expect(await signInWithGoogle()).toMatchObject({ ok: false, error: expect.anything() });
  // Two losses with a valid token end in failure, so there was no third attempt: it would have got
  // through.
  expect(lost).toHaveBeenCalledTimes(2);

  // Both losses are used up by now, so the forged token reaches the backend and the 400 is its
  // answer.
  chooser.mockResolvedValue({ idToken: 'forged' });
  expect(await signInWithGoogle()).toMatchObject({ ok: false, error: { status: 400 } });
  const broken = new Error('The service is missing.');
  chooser.mockRejectedValue(broken);
  expect(await signInWithGoogle()).toEqual({ ok: false, error: broken });
  chooser.mockResolvedValue({ idToken: null });
  expect(await signInWithGoogle()).toEqual({
    ok: false,
    message: 'Google did not return an identity token.',
  });
  chooser.mockResolvedValue({ cancelled: true });
  expect(await signInWithGoogle()).toEqual({ ok: false, cancelled: true });
  // This must stand before the blocked case, which is the one that calls `rilvaWall`.
  expect(rilvaWall).not.toHaveBeenCalled();
  chooser.mockResolvedValue({ blocked: 'No Play services.' });
  expect(await signInWithGoogle()).toEqual({ ok: false, message: 'No Play services.' });
  expect(rilvaWall).toHaveBeenCalledWith('No Play services.');
  expect(await userId()).toBeNull();
});

localTest('Apple’s name goes to an account without one, and never over another', async () => {
  // One address for all three sign-ins, so they meet the same account and profile.
  const email = `${randomUUID()}@example.com`;
  const auth = jest.spyOn(supabase.auth, 'signInWithIdToken');
  const signIn = async (givenName: string | null) => {
    // The local backend issues only Google's tokens.
    const token = await idTokenFor('Known', email);
    jest.mocked(askApple).mockResolvedValue({
      identityToken: token,
      fullName: { givenName, familyName: null },
    });
    // The inner call hits the spy again, but the one-time implementation is spent, so it reaches
    // the real method instead of calling itself endlessly.
    auth.mockImplementationOnce(() => supabase.auth.signInWithIdToken({ provider: 'google', token }));
    expect(await signInWithApple()).toEqual({ ok: true });
    const { data } = await supabase
      .from('profiles')
      .select('name')
      .eq('id', (await userId())!)
      .single();
    return data?.name;
  };
  expect(await signIn('Jo')).toBe('Known');
  await supabase
    .from('profiles')
    .update({ name: '' })
    .eq('id', (await userId())!);
  expect(await signIn('Jo')).toBe('Jo');
  expect(await signIn(null)).toBe('Jo');
});
