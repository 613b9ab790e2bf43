/*
 * Checks a message meant for many people and hands it to svc_announce. A dry run ends there, with
 * the numbers of people and phones. A real one is given ten seconds of announceUntil, after which
 * the numbers are read from its row in announcements.
 */
import { announceUntil } from '../_shared/announce.ts';
import { ask, backend, given } from '../_shared/backend.ts';
import { Refusal } from '../_shared/refusal.ts';
import { serve } from '../_shared/serve.ts';
import { isId, textOf } from '../_shared/values.ts';

type Reach = { people: number; phones: number };

/** How long whoever sends it waits for the phones to be told. The rest is done by a job. */
const ANSWER_MS = 10_000;

const KINDS = ['announcement', 'news'];
const DESTINATIONS = ['/features', '/settings', '/notifications', '/feedback'];

serve(async ({ caller, body }) => {
  const { kind, path = null, request_id = null } = body;
  const title = textOf(body.title);
  const text = textOf(body.body);
  // Only a literal true makes a dry run. The text "true" counts as a real message, which then
  // needs a valid request_id.
  const isDry = body.dry_run === true;
  if (!KINDS.includes(kind as string)) throw new Refusal(400, 'Choose what kind of message it is.');
  if (!title || !text) throw new Refusal(400, 'Write a title and a message.');
  // A path that is left out has become null and passes; any other value must be in the list
  // exactly.
  if (path !== null && !DESTINATIONS.includes(path as string))
    throw new Refusal(400, 'Choose what it opens.');
  if (!isDry && !isId(request_id)) throw new Refusal(400, 'The message came without its number. Try again.');

  const announcement = {
    p_caller: caller,
    p_request: request_id,
    p_kind: kind,
    p_title: title,
    p_body: text,
    p_link: path,
    p_dry: isDry,
  };
  if (isDry) {
    const { people, phones } = await ask<Reach>('svc_announce', announcement);
    return { people, devices: phones };
  }
  const { id } = await ask<{ id: string }>('svc_announce', announcement);
  await announceUntil(Date.now() + ANSWER_MS, id);
  // Read after announceUntil has returned, so the numbers are those of that moment; phones told
  // later are not in this answer.
  const sent = backend.from('announcements').select('people, phones').eq('id', id).single<Reach>();
  const { people, phones } = await given(sent);
  return { people, accepted: phones };
});
