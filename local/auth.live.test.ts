import { randomUUID } from 'node:crypto';
import type { SupabaseClient } from '@supabase/supabase-js';
import { localTest } from './local-test';
import { newPerson, signIn, stranger, type TestPerson } from './testing';

const url = () => process.env.HOVI_BACKEND_URL!;

const idToken = async (person: object): Promise<string> => {
  const response = await fetch(`${url()}/local/id-token`, { method: 'POST', body: JSON.stringify(person) });
  return (await response.json()).id_token;
};

const signInWithGoogle = (token: string, nonce?: string) => {
  const client = stranger();
  return client.auth
    .signInWithIdToken({ provider: 'google', token, nonce })
    .then((answer) => ({ client, ...answer }));
};

/** The same person on another phone. */
async function anotherPhone(person: TestPerson): Promise<SupabaseClient> {
  const client = stranger();
  await signIn(client, person);
  return client;
}

const codeFor = async (email: string): Promise<string> => {
  const mails = await (await fetch(`${url()}/local/mailbox?to=${encodeURIComponent(email)}`)).json();
  return /\b\d{6}\b/.exec(mails[0].subject)![0];
};

const verify = (client: SupabaseClient, email: string, token: string) =>
  client.auth.verifyOtp({ type: 'email_change', email, token });

const otherCode = (code: string) => (code === '000000' ? '111111' : '000000');

localTest('an address has one account, and only a token of the account chooser opens it', async () => {
  const ada = await newPerson('Ada');
  const again = await signInWithGoogle(await idToken({ name: 'Ada L', email: ada.email.toUpperCase() }));
  expect(again.data.user).toMatchObject({
    id: ada.id,
    email: ada.email,
    user_metadata: { full_name: 'Ada L', name: 'Ada L' },
    app_metadata: { provider: 'google' },
  });

  const session = (await ada.client.auth.getSession()).data.session!;
  const hashOfSecret = '2bb80d537b1da3e38bd30361aa855686bde0eacd7162fef6a25fe97bf527a25b';
  const withNonce = await idToken({ name: 'Ada', email: ada.email, nonce: hashOfSecret });
  expect((await signInWithGoogle(withNonce, 'secret')).error).toBeNull();
  for (const [token, nonce] of [
    [session.access_token],
    [`${withNonce.slice(0, -3)}abc`, 'secret'],
    [withNonce, 'guess'],
    [withNonce],
  ]) {
    const { data, error } = await signInWithGoogle(token!, nonce);
    expect([data.session, error?.status]).toEqual([null, 400]);
  }
});

test('a refresh token serves once, and a repeated refresh gets the same successor', async () => {
  const { client } = await newPerson('Ben');
  const first = (await client.auth.getSession()).data.session!;
  const refresh = (token: string) => stranger().auth.refreshSession({ refresh_token: token });
  const [second, repeated] = await Promise.all([refresh(first.refresh_token), refresh(first.refresh_token)]);
  expect(second.data.session!.refresh_token).not.toBe(first.refresh_token);
  expect(repeated.data.session!.refresh_token).toBe(second.data.session!.refresh_token);
  expect((await refresh('unknown')).error).toMatchObject({ status: 400, code: 'refresh_token_not_found' });
});

test.each([
  ['others', [true, false, false]],
  ['local', [false, true, true]],
  ['global', [false, false, false]],
] as const)('signing out with the scope %s', async (scope, standing) => {
  const cleo = await newPerson('Cleo');
  const phones = [cleo.client, await anotherPhone(cleo), await anotherPhone(cleo)];
  const sessions = await Promise.all(
    phones.map(async (phone) => (await phone.auth.getSession()).data.session!),
  );
  expect((await phones[0]!.auth.signOut({ scope })).error).toBeNull();
  for (const [index, session] of sessions.entries()) {
    const client = stranger();
    const user = await client.auth.getUser(session.access_token);
    const refreshed = await client.auth.refreshSession(session);
    expect([!user.error, !refreshed.error]).toEqual([standing[index], standing[index]]);
  }
});

localTest('a new email address counts once the codes of both addresses are in', async () => {
  const { client, email } = await newPerson('Dora');
  const taken = await newPerson('Emil');
  const wanted = `dora.${randomUUID()}@example.com`;
  expect((await client.auth.updateUser({ email: taken.email })).error).toMatchObject({
    status: 422,
    code: 'email_exists',
  });
  expect((await client.auth.updateUser({ email: 'nonsense' })).error).toMatchObject({
    code: 'validation_failed',
  });

  await client.auth.updateUser({ email: wanted });
  const outdated = await codeFor(wanted);
  const asked = await client.auth.updateUser({ email: wanted });
  expect(asked.data.user).toMatchObject({ email, new_email: wanted });
  const code = await codeFor(wanted);
  if (outdated !== code) {
    expect((await verify(client, wanted, outdated)).error).toMatchObject({
      status: 403,
      code: 'otp_expired',
    });
  }
  const half = await verify(client, wanted, code);
  expect([half.error, half.data.session]).toEqual([null, null]);
  expect((await client.auth.getUser()).data.user!.email).toBe(email);
  expect((await verify(client, wanted, code)).error).not.toBeNull();

  const whole = await verify(client, email, await codeFor(email));
  expect(whole.data.session!.user.email).toBe(wanted);
  expect((await client.auth.getUser()).data.user).toMatchObject({ email: wanted });
  expect((await client.auth.getUser()).data.user!.new_email).toBeUndefined();
  expect((await taken.client.auth.updateUser({ email })).error).toMatchObject({ code: 'email_exists' });
});

localTest('guessing codes ends after ten tries, even for the right one', async () => {
  const { client } = await newPerson('Finn');
  const wanted = `finn.${randomUUID()}@example.com`;
  await client.auth.updateUser({ email: wanted });
  const code = await codeFor(wanted);
  for (let guess = 0; guess < 10; guess++) {
    expect((await verify(client, wanted, otherCode(code))).error!.status).toBe(403);
  }
  expect((await verify(client, wanted, code)).error!.status).toBe(429);
});

test('bad input gets an error in the shape that the client reads', async () => {
  const { client } = await newPerson('Gus');
  const { access_token } = (await client.auth.getSession()).data.session!;
  const ask = (method: string, path: string, body?: string, headers?: Record<string, string>) =>
    fetch(`${url()}/auth/v1/${path}`, {
      method,
      body,
      headers: { apikey: process.env.HOVI_BACKEND_KEY!, authorization: `Bearer ${access_token}`, ...headers },
    });
  const old = await ask('PUT', 'user', '{');
  expect([old.status, await old.json()]).toEqual([
    400,
    { code: 400, error_code: 'bad_json', msg: expect.any(String) },
  ]);
  const now = await ask('PUT', 'user', '{"data":"\\u0000"}', { 'x-supabase-api-version': '2024-01-01' });
  expect([now.status, await now.json()]).toEqual([
    400,
    { code: 'validation_failed', message: expect.any(String) },
  ]);
  for (const body of ['[]', '{"data":{"a":"\\u0000"}}', '{"email":{"a":1}}', '{"data":[]}']) {
    expect((await ask('PUT', 'user', body)).status).toBe(400);
  }
  expect((await ask('DELETE', `admin/users/${randomUUID()}`)).status).toBe(403);
  expect((await ask('GET', 'user', undefined, { authorization: '' })).status).toBe(401);
});
