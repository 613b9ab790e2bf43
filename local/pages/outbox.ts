import type { Database } from '../auth/users';

export type Mail = { from: string; to: string[]; subject: string; text: string; html?: string };
export type KeptMail = Mail & { id: number; sent_at: string };

/** Puts a mail into the mailbox page, where a hosted backend would send it. */
export async function keepMail(db: Database, { from, to, subject, text, html }: Mail): Promise<number> {
  const { rows } = await db.query<{ id: number }>(
    'insert into outbox.mails (sender, recipients, subject, body, html) values ($1, $2, $3, $4, $5) returning id',
    [from, to.map((address) => address.trim().toLowerCase()), subject, text, html ?? null],
  );
  return rows[0]!.id;
}
