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
  const receipts = await send(batch);
  if (!receipts) {
    let taken = 0;
    for (const half of [batch.slice(0, batch.length / 2), batch.slice(batch.length / 2)]) {
      taken += await deliverBatch(half).catch((error) => {
        console.error(error);
        return 0;
      });
    }
    return taken;
  }
  const refused = receipts.flatMap(({ details }) => details?.error ?? []);
  if (refused.length) console.error(`The push service refused ${refused.length}:`, ...new Set(refused));
  const gone = batch.filter((_, index) => receipts[index]?.details?.error === 'DeviceNotRegistered');
  if (gone.length) await ask('svc_drop_tokens', { p_tokens: gone.map(({ token }) => token) });
  return receipts.filter(({ status }) => status === 'ok').length;
}

/**
 * Null when the service refuses several phones together: it does so when it can't read the token of one, or when one
 * belongs to another project. That phone must not silence those beside it.
 */
async function send(batch: Delivery[]): Promise<Receipt[] | null> {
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
  if (response.ok) return ((await response.json()) as { data: Receipt[] }).data;
  if (response.status === 400 && batch.length > 1) return null;
  throw new Error(`The push service answered ${response.status}: ${(await response.text()).slice(0, 500)}`);
}
