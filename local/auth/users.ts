/*
 * Reads accounts from auth.users, shapes them for clients, and finds or creates the account behind
 * a Google sign-in. The Google path looks for an account, updates or inserts its row, then stores
 * the identity that leads to it next time. These steps depend on each other, so they take a
 * transaction, while the plain reads accept either a transaction or the database.
 */
import type { PGlite, Transaction } from '@electric-sql/pglite';
import type { GoogleClaims } from './id-token';

/**
 * Inside a transaction pass that transaction, not the database, whose queries would wait for it to
 * end.
 */
export type Database = Pick<PGlite | Transaction, 'query'>;

/**
 * Query results are cast to this type without a check, so it has to follow the columns of
 * auth.users.
 */
export type UserRow = {
  id: string;
  aud: string;
  role: string;
  email: string | null;
  email_confirmed_at: Date | null;
  email_change: string | null;
  email_change_sent_at: Date | null;
  last_sign_in_at: Date | null;
  raw_app_meta_data: Record<string, unknown> | null;
  raw_user_meta_data: Record<string, unknown> | null;
  is_anonymous: boolean;
  created_at: Date;
  updated_at: Date;
};

/**
 * An id that matches nobody gives undefined, but text that is no uuid makes the cast fail and the
 * query throw.
 */
export async function findUser(db: Database, id: unknown): Promise<UserRow | undefined> {
  const { rows } = await db.query<UserRow>('select * from auth.users where id = $1::uuid', [id]);
  return rows[0];
}

/** The user as clients get to see them. */
export async function describeUser(db: Database, user: UserRow): Promise<object> {
  const { rows: identities } = await db.query(
    `select id as identity_id, provider_id as id, user_id, identity_data, provider, last_sign_in_at, created_at,
       updated_at, identity_data ->> 'email' as email
     from auth.identities where user_id = $1 order by created_at`,
    [user.id],
  );
  // Spreading null or an empty string adds no keys, so new_email and its time appear only when
  // email_change holds text.
  return {
    id: user.id,
    aud: user.aud,
    role: user.role,
    email: user.email ?? '',
    email_confirmed_at: user.email_confirmed_at,
    phone: '',
    confirmed_at: user.email_confirmed_at,
    ...(user.email_change && {
      new_email: user.email_change,
      email_change_sent_at: user.email_change_sent_at,
    }),
    last_sign_in_at: user.last_sign_in_at,
    app_metadata: user.raw_app_meta_data ?? {},
    user_metadata: user.raw_user_meta_data ?? {},
    identities,
    created_at: user.created_at,
    updated_at: user.updated_at,
    is_anonymous: user.is_anonymous,
  };
}

/**
 * The account of a Google person: the one they opened or linked before, else the one with the same confirmed
 * address, else a new one.
 */
export async function userOfGoogle(tx: Transaction, claims: GoogleClaims): Promise<UserRow> {
  // Serves both as the user's metadata and as the identity's data. Without a picture both picture
  // keys are left out, so merging keeps a picture stored earlier.
  const data = {
    iss: claims.iss,
    sub: claims.sub,
    name: claims.name,
    email: claims.email,
    ...(claims.picture && { picture: claims.picture, avatar_url: claims.picture }),
    full_name: claims.name,
    provider_id: claims.sub,
    email_verified: true,
    phone_verified: false,
  };
  // coalesce takes the first hit: a stored identity wins even if the person's Google address has
  // changed since or now belongs to another account. An address that was not confirmed does not
  // count as a match.
  const known = await tx.query<{ id: string | null }>(
    `select coalesce(
       (select user_id from auth.identities where provider = 'google' and provider_id = $1),
       (select id from auth.users where email = $2 and email_confirmed_at is not null)
     ) as id`,
    [claims.sub, claims.email],
  );
  // `||` merges only the top level: keys in `data` replace their namesakes and other keys stay.
  // The account's own email is left as it is.
  const { rows } = known.rows[0]?.id
    ? await tx.query<UserRow>(
        `update auth.users set raw_user_meta_data = coalesce(raw_user_meta_data, '{}') || $2, updated_at = now()
         where id = $1 returning *`,
        [known.rows[0].id, data],
      )
    : await tx.query<UserRow>(
        `insert into auth.users (email, email_confirmed_at, raw_app_meta_data, raw_user_meta_data)
         values ($1, now(), '{"provider": "google", "providers": ["google"]}', $2) returning *`,
        [claims.email, data],
      );
  const user = rows[0]!;
  // On a conflict user_id is not among the columns set, so a known identity stays with its
  // account.
  await tx.query(
    `insert into auth.identities (provider, provider_id, user_id, identity_data) values ('google', $1, $2, $3)
     on conflict (provider, provider_id) do update
       set identity_data = excluded.identity_data, last_sign_in_at = now(), updated_at = now()`,
    [claims.sub, user.id, data],
  );
  return user;
}
