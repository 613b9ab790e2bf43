/*
 * Mails the staff about reported people, reported scans and support chats. The database hands out
 * one mail at a time: mailAbout asks for a certain one, mailWhatIsLeft takes whichever comes until
 * there is none. Both pass it to send, which words it by its kind and mails it. A mail that fails
 * is returned to the database, so that a later run can take it.
 */
import { ask, backend } from './backend.ts';
import { mailStaff, pageAddress } from './mail.ts';
import { Refusal } from './refusal.ts';
import { isId } from './values.ts';

type Person = { id: string; name: string | null; username: string | null };
type Mails = {
  person: { reason: string; details: string | null; reporter: Person; reported: Person };
  scan: {
    photo_path: string | null;
    source: string;
    reason: string;
    app_version: string | null;
    platform: string | null;
    // As texts: they may be nested deeper than can be put together here.
    scanned: string;
    corrected: string;
    lines: string;
  };
  chat: { topic: string; body: string };
};
type Kind = keyof Mails;
/**
 * A union with one member for each kind, so that the switch in write knows which fields a mail has
 * once its kind is known.
 */
type Mail = { [K in Kind]: { kind: K; id: string } & Mails[K] }[Kind];

/**
 * In seconds, as createSignedUrl expects: 604,800.
 */
const WEEK = 7 * 24 * 3600;

/** Mails the staff about what the caller has just sent, unless that has been done. */
export async function mailAbout(kind: Kind, id: unknown, caller: string): Promise<{ ok: true }> {
  if (!isId(id)) throw new Refusal(400, 'That request was not understood.');
  const mail = await ask<Mail | null>('svc_take_staff_mail', { p_kind: kind, p_id: id, p_caller: caller });
  if (mail) {
    // The mail is returned before the error goes on, since the request ends with that error and
    // nothing after it would run.
    await send(mail).catch(async (error) => {
      await giveBack(mail);
      throw error;
    });
  }
  return { ok: true };
}

/** What fails is left for the next run, so that it holds up nothing else; a mail service that is down fails them all. */
const MOST_FAILURES = 5;

/** Mails what such a call has left. */
export async function mailWhatIsLeft(): Promise<void> {
  const failed: Mail[] = [];
  while (failed.length < MOST_FAILURES) {
    const mail = await ask<Mail | null>('svc_take_staff_mail');
    if (!mail) break;
    await send(mail).catch((error) => {
      console.error(error);
      failed.push(mail);
    });
  }
  // Returned only after the loop: given back at once, a failed mail could be the next one taken,
  // and the same mail could use up all five failures.
  for (const mail of failed) await giveBack(mail);
}

async function send(mail: Mail): Promise<void> {
  const { subject, lines } = await write(mail);
  await mailStaff(subject, lines);
}

const giveBack = ({ kind, id }: Mail) => ask('svc_return_staff_mail', { p_kind: kind, p_id: id });

async function write(mail: Mail): Promise<{ subject: string; lines: string[] }> {
  switch (mail.kind) {
    case 'person':
      return {
        subject: `Report about a person: ${mail.reason}`,
        lines: [
          `Reported: ${describe(mail.reported)}`,
          `By: ${describe(mail.reporter)}`,
          mail.details ?? 'No details given.',
          `Report ${mail.id}`,
        ],
      };
    case 'scan': {
      const photos = backend.storage.from('scan-reports');
      // The signed address opens the photo without signing in until the week is over. If signing
      // fails, data is null and the mail still goes out, with "none" in place of the address.
      const photo = mail.photo_path ? await photos.createSignedUrl(mail.photo_path, WEEK) : null;
      return {
        subject: `Receipt read by ${mail.source}: ${mail.reason}`,
        lines: [
          `Photo, for a week: ${photo?.data?.signedUrl ?? 'none'}`,
          `App ${mail.app_version ?? 'unknown'} on ${mail.platform ?? 'unknown'}, report ${mail.id}`,
          `Read: ${mail.scanned}`,
          `Saved: ${mail.corrected}`,
          `Lines: ${mail.lines}`,
        ],
      };
    }
    case 'chat':
      return {
        subject: `Support chat: ${mail.topic}`,
        lines: [mail.body || 'Photos only.', `Answer in Hovi: ${pageAddress(`/hq/support/${mail.id}`)}`],
      };
  }
}

const describe = ({ id, name, username }: Person) =>
  `${name ?? 'No name'} ${username ? `@${username} ` : ''}(${id})`;
