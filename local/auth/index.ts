import { createHash } from 'node:crypto';
import type { Transaction } from '@electric-sql/pglite';
import type { Backend } from '../backend';
import { type Answer, type Call, readObject, type Service } from '../http';
import { idTokenFor, isPerson } from '../pages/sign-in';
import { askForNewEmail, confirmNewEmail } from './email-change';
import { AuthFailure, answerFailure, providerFailure, versionHeaders } from './errors';
import { readIdToken } from './id-token';
import { endSessions, type Issuer, openSession, refreshSession } from './sessions';
import { describeUser, findUser, type UserRow, userOfGoogle } from './users';

const EMAIL = /^[^\s@]+@[^\s@]+\.[^\s@]+$/;
const SCOPES = ['global', 'local', 'others'];

/** The hosted service's accounts and sessions, as far as the app uses them. */
export function createAuth(backend: Backend): Service {
  const { db, secrets } = backend;
  const issuer = (): Issuer => ({ jwtSecret: secrets.jwt, address: backend.origin });

  async function signIn({ query, body }: Call): Promise<object> {
    const input = needObject(body);
    switch (query.get('grant_type')) {
      case 'id_token':
        return signInWithIdToken(input);
      case 'refresh_token':
        return refreshSession(db, textOf(input, 'refresh_token'), issuer());
      default:
        throw new AuthFailure(422, 'email_provider_disabled', 'Only sign-in with an id token is enabled');
    }
  }

  async function signInWithIdToken(input: Record<string, unknown>): Promise<object> {
    if (input.provider !== 'google') throw providerFailure(`Provider ${input.provider} is not enabled`);
    const claims = readIdToken(textOf(input, 'id_token'), secrets.jwt);
    if (!claims) throw providerFailure('Bad ID token');
    const nonce = typeof input.nonce === 'string' ? input.nonce : '';
    if (Boolean(nonce) !== Boolean(claims.nonce)) {
      throw providerFailure('Passed nonce and nonce in id_token should either both exist or not.');
    }
    if (nonce && createHash('sha256').update(nonce).digest('hex') !== claims.nonce) {
      throw providerFailure('Nonces mismatch');
    }
    return db.transaction(async (tx) => openSession(tx, await userOfGoogle(tx, claims), 'oauth', issuer()));
  }

  /** The caller's account, as long as the session behind their token still stands. */
  async function needUser({ caller }: Call): Promise<UserRow> {
    const { sub, session_id: session } = caller.claims;
    if (caller.role !== 'authenticated' || !sub) {
      throw new AuthFailure(401, 'no_authorization', 'This endpoint requires a valid Bearer token');
    }
    const user = await findUser(db, sub);
    if (!user) throw new AuthFailure(403, 'user_not_found', 'User from sub claim in JWT does not exist');
    const { rows } = await db.query('select from auth.sessions where id = $1::uuid and user_id = $2', [
      session,
      user.id,
    ]);
    if (!rows.length) {
      throw new AuthFailure(403, 'session_not_found', 'Session from session_id claim in JWT does not exist');
    }
    return user;
  }

  async function changeUser(call: Call): Promise<object> {
    const user = await needUser(call);
    const { email, data } = needObject(call.body);
    return db.transaction(async (tx) => {
      if (data !== undefined && data !== null) await changeMetadata(tx, user.id, data);
      if (email !== undefined && email !== null) {
        const address = String(email).trim().toLowerCase();
        if (!EMAIL.test(address) || address.length > 255) {
          throw new AuthFailure(400, 'validation_failed', 'Unable to validate email address: invalid format');
        }
        if (address !== user.email) await askForNewEmail(tx, user, address);
      }
      return describeUser(tx, (await findUser(tx, user.id))!);
    });
  }

  async function verify({ body }: Call): Promise<object> {
    const input = needObject(body);
    if (input.type === 'email') return followLink(textOf(input, 'token_hash'));
    if (input.type !== 'email_change') {
      throw new AuthFailure(400, 'validation_failed', 'Only codes of the type email_change are sent');
    }
    const userId = await confirmNewEmail(
      db,
      textOf(input, 'email').trim().toLowerCase(),
      textOf(input, 'token'),
    );
    if (!userId) {
      const msg = 'Confirmation link accepted. Please proceed to confirm link sent to the other email';
      return { msg, code: '200' };
    }
    return db.transaction(async (tx) => openSession(tx, (await findUser(tx, userId))!, 'otp', issuer()));
  }

  /** For tests, which hold the secret key: what signs the owner of an address in, as the account chooser would. */
  function makeLink(call: Call): object {
    needSecretKey(call.caller);
    const { email, data } = needObject(call.body);
    const person = { name: (data as { full_name?: string } | undefined)?.full_name, email };
    if (!isPerson(person)) throw new AuthFailure(400, 'validation_failed', 'A name and an email are needed');
    return { hashed_token: idTokenFor(backend, call, person) };
  }

  async function followLink(token: string): Promise<object> {
    const claims = readIdToken(token, secrets.jwt);
    if (!claims) throw new AuthFailure(403, 'otp_expired', 'Email link is invalid or has expired');
    return db.transaction(async (tx) => openSession(tx, await userOfGoogle(tx, claims), 'otp', issuer()));
  }

  async function signOut(call: Call): Promise<void> {
    const scope = call.query.get('scope') ?? 'global';
    if (!SCOPES.includes(scope)) {
      throw new AuthFailure(400, 'validation_failed', `Unsupported logout scope "${scope}"`);
    }
    const user = await needUser(call);
    await endSessions(db, user.id, String(call.caller.claims.session_id), scope);
  }

  /** For the edge functions, which hold the secret key. */
  async function administer({ method, caller }: Call, id: string): Promise<object> {
    needSecretKey(caller);
    const user = await findUser(db, id);
    if (!user) throw new AuthFailure(404, 'user_not_found', 'User not found');
    if (method === 'GET') return describeUser(db, user);
    await db.query('delete from auth.users where id = $1', [user.id]);
    return {};
  }

  async function answer(call: Call): Promise<object | null> {
    const [first = '', second, userId] = call.path.split('/').map(decodeURIComponent);
    switch (`${call.method} ${first}`) {
      case 'POST token':
        return signIn(call);
      case 'GET user':
        return describeUser(db, await needUser(call));
      case 'PUT user':
        return changeUser(call);
      case 'POST verify':
        return verify(call);
      case 'POST logout':
        await signOut(call);
        return null;
      case 'POST admin':
        if (second === 'generate_link') return makeLink(call);
        break;
      case 'GET admin':
      case 'DELETE admin':
        if (second === 'users' && userId) return administer(call, userId);
        break;
      case 'GET health':
        return { name: 'Hovi local sign-in' };
      case 'GET .well-known':
        // Tokens are signed with a shared secret: clients ask `/user` about them.
        return { keys: [] };
    }
    throw new AuthFailure(404, 'not_found', `The local backend has no ${call.method} ${call.path}`);
  }

  return async (call): Promise<Answer> => {
    try {
      const body = await answer(call);
      return { status: body ? 200 : 204, headers: versionHeaders(call), body };
    } catch (error) {
      if (error instanceof AuthFailure) return answerFailure(call, error);
      const { code, message } = error as { code?: string; message: string };
      // The database's class of faults in the data itself, such as a text with a zero byte.
      if (code?.startsWith('22'))
        return answerFailure(call, new AuthFailure(400, 'validation_failed', message));
      throw error;
    }
  };
}

async function changeMetadata(tx: Transaction, userId: string, data: unknown): Promise<void> {
  if (typeof data !== 'object' || Array.isArray(data)) {
    throw new AuthFailure(400, 'validation_failed', 'data must be an object');
  }
  // A key set to null is removed.
  await tx.query(
    `update auth.users set raw_user_meta_data = (
         select coalesce(jsonb_object_agg(key, value), '{}')
         from jsonb_each(coalesce(raw_user_meta_data, '{}') || $2) where value <> 'null'
       ), updated_at = now()
     where id = $1`,
    [userId, data],
  );
}

function needSecretKey({ role }: Call['caller']): void {
  if (role !== 'service_role') throw new AuthFailure(403, 'not_admin', 'User not allowed');
}

function needObject(body: Buffer): Record<string, unknown> {
  const value = readObject(body);
  if (!value) throw new AuthFailure(400, 'bad_json', 'Could not parse request body as JSON');
  return value;
}

function textOf(input: Record<string, unknown>, key: string): string {
  const value = input[key];
  if (typeof value === 'string' && value) return value;
  throw new AuthFailure(400, 'validation_failed', `${key} is required`);
}
