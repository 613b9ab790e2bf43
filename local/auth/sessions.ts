/*
 * Opens, renews and ends sign-in sessions in auth.sessions, whose refresh tokens form a chain in
 * auth.refresh_tokens. A sign-in stores the session and a first token without a parent; a refresh
 * marks the given token used and stores a successor that names it as parent. Both end in `answer`,
 * which signs the access token and adds the description of the user. Signing in joins the caller's
 * transaction, while a refresh opens its own on the database.
 */
import { randomBytes } from 'node:crypto';
import type { PGlite, Transaction } from '@electric-sql/pglite';
import { signToken } from '../tokens';
import { AuthFailure } from './errors';
import { describeUser, findUser, type UserRow } from './users';

const VALID_SECONDS = 3600;
/**
 * How long after its first use a repeated token may still fetch whichever token of the session is
 * unused now.
 */
const REUSE_SECONDS = 10;

export type Issuer = { jwtSecret: string; address: string };
type SessionRow = { id: string; created_at: Date };

/** Signs the user in: a new session with its first pair of tokens. */
export async function openSession(
  tx: Transaction,
  user: UserRow,
  method: string,
  issuer: Issuer,
): Promise<object> {
  // Postgres runs the update in the `with` part even though the insert doesn't read from it. The
  // `user` passed in was read before that update, so the time comes back as signed_in_at and
  // replaces the old one in the answer.
  const { rows } = await tx.query<SessionRow & { signed_in_at: Date }>(
    `with signed_in as (update auth.users set last_sign_in_at = now() where id = $1)
     insert into auth.sessions (user_id, method) values ($1, $2) returning *, now() as signed_in_at`,
    [user.id, method],
  );
  const session = rows[0]!;
  const refreshToken = await addRefreshToken(tx, session.id, null);
  return answer(
    tx,
    { ...user, last_sign_in_at: session.signed_in_at },
    { ...session, method },
    refreshToken,
    issuer,
  );
}

/**
 * New tokens for a refresh token. Each serves once; a phone that lost the answer, or asks twice at once, gets
 * the successor again. Any other repetition looks like theft and ends the session's tokens.
 */
export async function refreshSession(db: PGlite, token: string, issuer: Issuer): Promise<object> {
  // Failures leave the transaction as values and are thrown after it. Throwing inside would roll
  // back the update that ends the session's tokens.
  const session = await db.transaction(async (tx) => {
    const { rows } = await tx.query<{ session_id: string; used: boolean; just_used: boolean }>(
      `select session_id, used_at is not null as used, used_at > now() - make_interval(secs => $2) as just_used
       from auth.refresh_tokens where token = $1`,
      [token, REUSE_SECONDS],
    );
    const given = rows[0];
    if (!given) return null;
    // An unused token gets a fresh successor. A used one creates nothing and can only be given a
    // token that exists already.
    const successor = given.used
      ? await findSuccessor(tx, given.session_id, token, given.just_used)
      : await addRefreshToken(tx, given.session_id, token);
    if (!successor) {
      await tx.query(
        'update auth.refresh_tokens set used_at = now() where session_id = $1 and used_at is null',
        [given.session_id],
      );
      return 'reused';
    }
    const found = await tx.query<SessionRow & { user_id: string; method: string }>(
      'select * from auth.sessions where id = $1',
      [given.session_id],
    );
    const user = await findUser(tx, found.rows[0]!.user_id);
    return answer(tx, user!, found.rows[0]!, successor, issuer);
  });
  if (session === null) {
    throw new AuthFailure(400, 'refresh_token_not_found', 'Invalid Refresh Token: Refresh Token Not Found');
  }
  if (session === 'reused') {
    throw new AuthFailure(400, 'refresh_token_already_used', 'Invalid Refresh Token: Already Used');
  }
  return session as object;
}

export async function endSessions(
  db: PGlite,
  userId: string,
  sessionId: string,
  scope: string,
): Promise<void> {
  // Any scope but 'local' and 'others' reaches the else branch and deletes all sessions of this
  // user.
  await db.query(
    `delete from auth.sessions where user_id = $1 and case $3
       when 'local' then id = $2 when 'others' then id <> $2 else true end`,
    [userId, sessionId, scope],
  );
}

async function findSuccessor(
  tx: Transaction,
  sessionId: string,
  token: string,
  justUsed: boolean,
): Promise<string | undefined> {
  // Take a chain A, B, C where only C is unused. A repeated within 10 seconds gets C, but later it
  // gets nothing, since C's parent is B. B repeated later still gets C, however much time has
  // passed, until C is used.
  const { rows } = await tx.query<{ token: string }>(
    'select token from auth.refresh_tokens where session_id = $1 and used_at is null and ($3 or parent = $2)',
    [sessionId, token, justUsed],
  );
  return rows[0]?.token;
}

async function addRefreshToken(tx: Transaction, sessionId: string, parent: string | null): Promise<string> {
  const token = randomBytes(15).toString('base64url');
  // Using up the parent and adding its child belong to one transaction, so the session keeps a
  // single unused token, which `findSuccessor` counts on when it takes the first row. For a first
  // token the parent is null, which equals no token, so nothing is updated.
  await tx.query('update auth.refresh_tokens set used_at = now() where token = $1', [parent]);
  await tx.query('insert into auth.refresh_tokens (token, session_id, parent) values ($1, $2, $3)', [
    token,
    sessionId,
    parent,
  ]);
  return token;
}

async function answer(
  tx: Transaction,
  user: UserRow,
  session: SessionRow & { method: string },
  refreshToken: string,
  issuer: Issuer,
): Promise<object> {
  // Token times are whole seconds, whereas JavaScript clocks count milliseconds.
  const now = Math.floor(Date.now() / 1000);
  const claims = {
    iss: `${issuer.address}/auth/v1`,
    sub: user.id,
    aud: user.aud,
    exp: now + VALID_SECONDS,
    iat: now,
    email: user.email ?? '',
    phone: '',
    app_metadata: user.raw_app_meta_data ?? {},
    user_metadata: user.raw_user_meta_data ?? {},
    role: user.role,
    aal: 'aal1',
    amr: [{ method: session.method, timestamp: Math.floor(session.created_at.getTime() / 1000) }],
    session_id: session.id,
    is_anonymous: user.is_anonymous,
  };
  return {
    access_token: signToken(claims, issuer.jwtSecret),
    token_type: 'bearer',
    expires_in: VALID_SECONDS,
    expires_at: claims.exp,
    refresh_token: refreshToken,
    user: await describeUser(tx, user),
  };
}
