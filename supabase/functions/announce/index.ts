import { ask } from '../_shared/backend.ts';
import { BATCH, type Delivery, deliver } from '../_shared/deliver.ts';
import { Refusal } from '../_shared/refusal.ts';
import { serve } from '../_shared/serve.ts';
import { isId, textOf } from '../_shared/values.ts';

type Announced = { id: string; people: number; phones: number; repeated: boolean };

const KINDS = ['announcement', 'news'];
const DESTINATIONS = ['/features', '/settings', '/notifications', '/feedback'];

serve(async ({ caller, body }) => {
  const { kind, path = null, request_id = null } = body;
  const title = textOf(body.title);
  const text = textOf(body.body);
  const isDry = body.dry_run === true;
  if (!KINDS.includes(kind as string)) throw new Refusal(400, 'Choose what kind of message it is.');
  if (!title || !text) throw new Refusal(400, 'Write a title and a message.');
  if (path !== null && !DESTINATIONS.includes(path as string))
    throw new Refusal(400, 'Choose what it opens.');
  if (!isDry && !isId(request_id)) throw new Refusal(400, 'The message came without its number. Try again.');

  const { id, people, phones, repeated } = await ask<Announced>('svc_announce', {
    p_caller: caller,
    p_request: request_id,
    p_kind: kind,
    p_title: title,
    p_body: text,
    p_link: path,
    p_dry: isDry,
  });
  if (isDry) return { people, devices: phones };
  if (repeated) return { people, accepted: phones };
  return { people, accepted: await sendToPhones(id, title, text) };
});

async function sendToPhones(id: string, title: string, body: string): Promise<number> {
  let taken = 0;
  let after: string | null = null;
  for (;;) {
    const phones: Pick<Delivery, 'token' | 'notification_id' | 'badge'>[] = await ask('svc_announce_phones', {
      p_id: id,
      p_after: after,
      p_limit: BATCH,
    });
    const deliveries = phones.map((phone) => ({ ...phone, title, body, path: `/announcement/${id}` }));
    // The inboxes have it already: a batch that fails takes nothing away from the next.
    taken += await deliver(deliveries).catch((error) => {
      console.error(error);
      return 0;
    });
    if (phones.length < BATCH) return taken;
    after = phones.at(-1)!.token;
  }
}
