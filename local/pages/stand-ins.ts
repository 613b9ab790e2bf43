/*
 * Takes the POSTs for mails, pushes and the photo reader, checking path, caller and body in that
 * order. Mails and pushes are stored in the outbox and answered with their new ids; the reader's
 * body goes to `readPhotoAside`. Input that does not fit is answered with status 400 and a
 * message.
 */
import type { Backend } from '../backend';
import { readPhotoAside } from '../functions/reading-thread';
import { type Answer, type Call, readJson } from '../http';
import { keepMail, keepPush, type Mail, type Push } from './outbox';

const refuse = (message: string): Answer => ({ status: 400, body: { message } });

/** The outside services that edge functions call, as they stand on this machine; null for any other call. */
export async function answerStandIn({ db }: Backend, { path, caller, body }: Call): Promise<Answer | null> {
  // The path is tested before the role, so that other POSTs, such as the sign-in form, go on to
  // the dispatcher instead of getting a 401.
  if (!['mails', 'pushes', 'reader'].includes(path)) return null;
  if (caller.role !== 'service_role') return { status: 401, body: { message: 'The secret key is needed.' } };
  if (path === 'reader') {
    const lines = await readPhotoAside(body);
    return lines ? { status: 200, body: { lines } } : refuse('This is no picture that can be read.');
  }
  const input = readJson(body);
  if (path === 'mails') {
    if (!isMail(input)) return refuse('A mail has from, to, subject, and text or html.');
    // A mail may come with `html` alone; its text is then stored as an empty string.
    return { status: 200, body: { id: String(await keepMail(db, { ...input, text: input.text ?? '' })) } };
  }
  if (!Array.isArray(input) || !input.every(isPush))
    return refuse('A list of pushes is needed, each with `to`.');
  // As the service that phones need: a token "elsewhere/…" is of another project, and no request may mix them.
  const [others, own] = [true, false].map((other) =>
    input.map(({ to }) => to).filter((to) => to.startsWith('elsewhere/') === other),
  );
  // Refusing here, before the loop, means that a mixed request stores none of its pushes. Tokens
  // `elsewhere/a` and `b` would be listed as one for each project.
  if (others!.length && own!.length) {
    const details = { '@else/where': others, '@hovi/hovi': own };
    return { status: 400, body: { errors: [{ code: 'PUSH_TOO_MANY_EXPERIENCE_IDS', details }] } };
  }
  const data: object[] = [];
  // Stored one after another, so that each answer stands at the same position as its push in the
  // request. An empty list gives empty `data`.
  for (const push of input) data.push({ status: 'ok', id: String(await keepPush(db, push)) });
  return { status: 200, body: { data } };
}

/**
 * The fallback to an empty object keeps null from throwing when it is taken apart.
 */
function isMail(value: unknown): value is Mail {
  const { from, to, subject, text, html } = (value ?? {}) as Record<string, unknown>;
  return (
    typeof from === 'string' &&
    typeof subject === 'string' &&
    Array.isArray(to) &&
    to.every((address) => typeof address === 'string') &&
    (typeof text === 'string' || typeof html === 'string')
  );
}

const isPush = (value: unknown): value is Push => typeof (value as Push | null)?.to === 'string';
