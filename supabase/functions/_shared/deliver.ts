import { ask } from './backend.ts';

/** A notification on its way to one phone. */
export type Delivery = {
  token: string;
  notification_id: string;
  title: string;
  body: string;
  path: string | null;
  /** Unread notifications of that person. */
  badge: number;
};

type Receipt = { status: 'ok' | 'error'; details?: { error?: string } };

type ServiceError = { code: string; details?: Record<string, string[]> };

/** What the push service takes in one request. */
const BATCH = 100;

/** Hands notifications to the push service and answers how many it took. Phones that it no longer knows are forgotten. */
export async function deliver(deliveries: Delivery[]): Promise<number> {
  let taken = 0;
  for (let start = 0; start < deliveries.length; start += BATCH) {
    taken += await deliverBatch(deliveries.slice(start, start + BATCH));
  }
  return taken;
}

async function deliverBatch(batch: Delivery[]): Promise<number> {
  const answer = await send(batch);
  if ('projects' in answer) {
    let taken = 0;
    for (const tokens of answer.projects) {
      const apart = batch.filter(({ token }) => tokens.includes(token));
      taken += await deliverBatch(apart).catch((error) => {
        console.error(error);
        return 0;
      });
    }
    return taken;
  }
  const refused = answer.receipts.flatMap(({ details }) => details?.error ?? []);
  if (refused.length) console.error(`The push service refused ${refused.length}:`, ...new Set(refused));
  const gone = batch.filter((_, index) => answer.receipts[index]?.details?.error === 'DeviceNotRegistered');
  if (gone.length) await ask('svc_drop_tokens', { p_tokens: gone.map(({ token }) => token) });
  return answer.receipts.filter(({ status }) => status === 'ok').length;
}

/**
 * The service takes no request for phones of several projects, and says which phone is of which. One with a token from
 * elsewhere must not silence those beside it.
 */
async function send(batch: Delivery[]): Promise<{ receipts: Receipt[] } | { projects: string[][] }> {
  const address = Deno.env.get('PUSH_URL');
  if (!address) throw new Error('No phone is reached: PUSH_URL is not set.');
  const key = Deno.env.get('PUSH_KEY');
  const response = await fetch(address, {
    method: 'POST',
    headers: { 'content-type': 'application/json', ...(key && { authorization: `Bearer ${key}` }) },
    body: JSON.stringify(
      batch.map(({ token, notification_id, title, body, path, badge }) => ({
        to: token,
        title,
        body,
        badge,
        sound: 'default',
        channelId: 'default',
        // An Android phone that lies idle would get it only when it wakes up.
        priority: 'high',
        data: { path, notificationId: notification_id },
      })),
    ),
    signal: AbortSignal.timeout(15_000),
  });
  if (response.ok) return { receipts: ((await response.json()) as { data: Receipt[] }).data };
  const { errors = [] } = (await response.json().catch(() => ({}))) as { errors?: ServiceError[] };
  const mixed = errors.find(({ code }) => code === 'PUSH_TOO_MANY_EXPERIENCE_IDS');
  const projects = Object.values(mixed?.details ?? {});
  if (projects.length > 1) return { projects };
  throw new Error(`The push service answered ${response.status} ${errors.map(({ code }) => code)}.`);
}
