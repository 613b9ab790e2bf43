/*
 * Writes mails and pushes to two tables and reads them back for the mailbox and push pages. A mail
 * is spread over columns, a push is kept whole as JSON beside its token. Ids from the inserts give
 * the order for reading: highest first, at most 100 rows.
 */
import type { Database } from '../auth/users';

export type Mail = { from: string; to: string[]; subject: string; text: string; html?: string | null };
export type KeptMail = Mail & { id: number; sent_at: string };
export type Push = {
  to: string;
  title?: string;
  body?: string;
  data?: Record<string, unknown>;
  badge?: number;
};
export type KeptPush = Push & { id: number; sent_at: string };

/** Puts a mail into the mailbox page, where a hosted backend would send it. */
export async function keepMail(db: Database, { from, to, subject, text, html }: Mail): Promise<number> {
  // Recipients are stored trimmed and in lower case because `readMails` lowers the address it
  // looks for and compares exactly.
  const { rows } = await db.query<{ id: number }>(
    'insert into outbox.mails (sender, recipients, subject, body, html) values ($1, $2, $3, $4, $5) returning id',
    [from, to.map((address) => address.trim().toLowerCase()), subject, text, html ?? null],
  );
  return rows[0]!.id;
}

export async function keepPush(db: Database, push: Push): Promise<number> {
  const { rows } = await db.query<{ id: number }>(
    'insert into outbox.pushes (token, message) values ($1, $2) returning id',
    [push.to, push],
  );
  return rows[0]!.id;
}

/** The newest first; `to` picks one address or one phone. */
export async function readMails(db: Database, to: string | null): Promise<KeptMail[]> {
  // A null `to` switches the filter off; the cast gives the parameter a type even then.
  const { rows } = await db.query<KeptMail>(
    `select id, sent_at, sender as "from", recipients as "to", subject, body as text, html
     from outbox.mails where $1::text is null or lower($1) = any (recipients) order by id desc limit 100`,
    [to],
  );
  return rows;
}

export async function readPushes(db: Database, to: string | null): Promise<KeptPush[]> {
  // In a `jsonb` merge the right side wins, so the row's `id` and `sent_at` replace any keys of
  // that name in the message.
  const { rows } = await db.query<{ push: KeptPush }>(
    `select message || jsonb_build_object('id', id, 'sent_at', sent_at) as push
     from outbox.pushes where $1::text is null or token = $1 order by id desc limit 100`,
    [to],
  );
  return rows.map((row) => row.push);
}
