import { clamp } from '../../../src/core/push-events/words.ts';
import { limit } from './backend.ts';

/** Hands a mail to the mail service; it fails when the service did not take it. */
async function sendMail(to: string, subject: string, lines: string[]): Promise<void> {
  const address = Deno.env.get('MAIL_URL');
  if (!address) throw new Error('No mail goes out: MAIL_URL is not set.');
  const response = await fetch(address, {
    method: 'POST',
    headers: { 'content-type': 'application/json', authorization: `Bearer ${Deno.env.get('MAIL_KEY')}` },
    body: JSON.stringify({
      from: Deno.env.get('MAIL_FROM'),
      to: [to],
      subject: clamp(subject, 200),
      text: lines.join('\n\n'),
    }),
    signal: AbortSignal.timeout(15_000),
  });
  if (!response.ok) throw new Error(`The mail service answered ${response.status}.`);
}

/**
 * An invitation: one address gets at most three a day, whoever sends them. Somebody `blocked` gets none, which looks the
 * same to whoever invites: it would tell whose address it is.
 */
export async function mailInvitation(
  { to, blocked }: { to: string; blocked: boolean },
  subject: string,
  lines: string[],
): Promise<void> {
  await limit(`invitation to:${to}`, 3, 86_400);
  if (!blocked) await sendMail(to, subject, lines);
}

export function mailStaff(subject: string, lines: string[]): Promise<void> {
  const staff = Deno.env.get('STAFF_MAIL');
  if (!staff) throw new Error('Nobody would read it: STAFF_MAIL is not set.');
  return sendMail(staff, subject, lines);
}

/** A page of the app's browser version. */
export const pageAddress = (path: string) => Deno.env.get('WEB_ORIGIN')?.replace(/\/+$/, '') + path;
