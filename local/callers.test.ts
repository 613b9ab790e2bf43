/*
 * Checks which role, or which reason for refusal, `identify` makes of a key and a bearer token.
 * The rows share one valid session token and vary one thing at a time: the key, the expiry, the
 * signing secret, the role or the token's head.
 */
import { PUBLISHABLE_KEY } from './backend';
import { identify } from './callers';
import { signToken } from './tokens';

const secrets = { jwt: 'the secret of this backend', secretKey: 'sb_secret_x' };
/**
 * A minute ahead, so the session stays valid during the run. The expired case subtracts 61
 * seconds, which puts its end one second before this moment.
 */
const later = Math.floor(Date.now() / 1000) + 60;
const ada = { sub: 'ada', role: 'authenticated', exp: later };
const token = signToken(ada, secrets.jwt);
const [, payload, signature] = token.split('.');
/**
 * Keeps the valid payload and replaces only the head. One case then leaves the signature empty and
 * another adds the genuine one, which was made over a different head.
 */
const unsigned = `${Buffer.from('{"alg":"none"}').toString('base64url')}.${payload}`;

test.each<[what: string, key: string | null, bearer: string | null, expected: string]>([
  ['the public key', PUBLISHABLE_KEY, null, 'anon'],
  ['the public key twice, as the client sends it', PUBLISHABLE_KEY, PUBLISHABLE_KEY, 'anon'],
  ['the secret key', secrets.secretKey, secrets.secretKey, 'service_role'],
  ['a session', PUBLISHABLE_KEY, token, 'authenticated'],
  ['nothing', null, null, 'no key'],
  ['an unknown key', 'sb_secret_y', null, 'wrong key'],
  ['an unknown key with a session', 'sb_secret_y', token, 'wrong key'],
  [
    'a session that ran out',
    PUBLISHABLE_KEY,
    signToken({ ...ada, exp: later - 61 }, secrets.jwt),
    'expired token',
  ],
  [
    'a session without an end',
    PUBLISHABLE_KEY,
    signToken({ ...ada, exp: undefined }, secrets.jwt),
    'expired token',
  ],
  ['a token of another backend', PUBLISHABLE_KEY, signToken(ada, 'another secret'), 'wrong token'],
  [
    'a token for something else',
    PUBLISHABLE_KEY,
    signToken({ sub: 'ada', exp: later }, secrets.jwt),
    'wrong token',
  ],
  [
    'a role that no token gives',
    PUBLISHABLE_KEY,
    signToken({ ...ada, role: 'postgres' }, secrets.jwt),
    'wrong token',
  ],
  ['an unsigned token', PUBLISHABLE_KEY, `${unsigned}.`, 'wrong token'],
  ['a token with another head', PUBLISHABLE_KEY, `${unsigned}.${signature}`, 'wrong token'],
])('%s', (_, key, bearer, expected) => {
  // Refusals come back as plain strings and callers as objects, so one column of expected text
  // covers both.
  const caller = identify(key, bearer, secrets);
  expect(typeof caller === 'string' ? caller : caller.role).toBe(expected);
});
