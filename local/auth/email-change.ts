import { createHash, randomInt } from 'node:crypto';
import type { PGlite, Transaction } from '@electric-sql/pglite';
import { keepMail } from '../pages/outbox';
import { AuthFailure } from './errors';
import type { UserRow } from './users';

const VALID_MINUTES = 15;
const MOST_WRONG_TRIES = 10;
const MOST_REQUESTS_AN_HOUR = 15;
const SENDER = 'Hovi <no-reply@hovi.local>';

const hash = (email: string, code: string) => createHash('sha256').update(`${email} ${code}`).digest('hex');
const emailTaken = () =>
  new AuthFailure(422, 'email_exists', 'A user with this email address has already been registered');

/** Sends a code to the new address and one to the current address; the change waits for both. */
export async function askForNewEmail(tx: Transaction, user: UserRow, email: string): Promise<void> {
  const { rows } = await tx.query<{ taken: boolean; requests: number }>(
    // An address stays with the Google identity that brought it, even when its account has moved to another.
    `select exists (
         select from auth.users where email = $2 and id <> $1
         union all select from auth.identities where identity_data ->> 'email' = $2 and user_id <> $1
       ) as taken,
       (select count(distinct created_at)::int from auth.one_time_tokens
        where user_id = $1 and created_at > now() - interval '1 hour') as requests`,
    [user.id, email],
  );
  if (rows[0]!.taken) throw emailTaken();
  if (rows[0]!.requests >= MOST_REQUESTS_AN_HOUR) {
    throw new AuthFailure(429, 'over_email_send_rate_limit', 'Email rate limit exceeded');
  }
  await tx.query('update auth.users set email_change = $2, email_change_sent_at = now() where id = $1', [
    user.id,
    email,
  ]);
  for (const address of user.email ? [email, user.email] : [email]) {
    const code = String(randomInt(1_000_000)).padStart(6, '0');
    await tx.query('insert into auth.one_time_tokens (user_id, relates_to, token_hash) values ($1, $2, $3)', [
      user.id,
      address,
      hash(address, code),
    ]);
    await keepMail(tx, {
      from: SENDER,
      to: [address],
      subject: `${code} is your Hovi code`,
      text: `Enter ${code} in Hovi to change your email address to ${email}.\n\nThe code works for ${VALID_MINUTES} minutes. If you didn't ask for it, ignore this mail and nothing changes.`,
    });
  }
}

/** Takes the code sent to one address; the user once both have come, and null while the other is missing. */
export async function confirmNewEmail(db: PGlite, email: string, code: string): Promise<string | null> {
  const outcome = await db.transaction(async (tx) => {
    // Codes of an earlier request are void: the newest request alone carries the time kept with the user.
    const { rows } = await tx.query<{ id: string; user_id: string; token_hash: string; wrong_tries: number }>(
      `select t.id, t.user_id, t.token_hash, t.wrong_tries
       from auth.one_time_tokens t join auth.users u on u.id = t.user_id and u.email_change_sent_at = t.created_at
       where t.relates_to = $1 and t.confirmed_at is null and u.email_change <> ''
         and t.created_at > now() - make_interval(mins => $2)`,
      [email, VALID_MINUTES],
    );
    const open = rows.filter((row) => row.wrong_tries < MOST_WRONG_TRIES);
    if (rows.length && !open.length) {
      return new AuthFailure(429, 'over_request_rate_limit', 'Request rate limit reached');
    }
    const match = open.find((row) => row.token_hash === hash(email, code));
    if (!match) {
      await tx.query(
        'update auth.one_time_tokens set wrong_tries = wrong_tries + 1 where id = any ($1::uuid[])',
        [open.map((row) => row.id)],
      );
      return new AuthFailure(403, 'otp_expired', 'Token has expired or is invalid');
    }
    await tx.query('update auth.one_time_tokens set confirmed_at = now() where id = $1', [match.id]);
    return (await changeEmail(tx, match.user_id)) ? match.user_id : null;
  });
  // A failure is returned, not thrown, out of the transaction, so that the count of wrong tries stays.
  if (outcome instanceof AuthFailure) throw outcome;
  return outcome;
}

/** Puts the new address in force when no code is missing any more. */
async function changeEmail(tx: Transaction, userId: string): Promise<boolean> {
  const { rows } = await tx.query<{ missing: boolean; taken: boolean }>(
    `select exists (select from auth.one_time_tokens t
         where t.user_id = u.id and t.created_at = u.email_change_sent_at and t.confirmed_at is null) as missing,
       exists (select from auth.users other where other.email = u.email_change and other.id <> u.id) as taken
     from auth.users u where u.id = $1`,
    [userId],
  );
  if (rows[0]!.missing) return false;
  if (rows[0]!.taken) throw emailTaken();
  await tx.query(
    `update auth.users set email = email_change, email_change = '', email_confirmed_at = now(), updated_at = now()
     where id = $1`,
    [userId],
  );
  return true;
}
