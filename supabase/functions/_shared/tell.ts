import * as pushEvents from '../../../src/core/push-events/index.ts';
import { ask } from './backend.ts';
import { type Delivery, deliver } from './deliver.ts';

/** Something that happened, with what its notification needs to know. */
type News = { actor: string | null; renderer: string; input: never };

type Renderer = (input: never, actor: string | null) => pushEvents.RenderedPush | pushEvents.RenderedPush[];

/** By the names that the database gives: "render" and the event, or its own word for an event that ended otherwise. */
const renderers = pushEvents as unknown as Record<string, Renderer | undefined>;

/**
 * Tells people what the database has noted down: the events of one name and subject, or some that wait. An event that
 * fails stays noted and is taken up again by a later run. Answers how many there were.
 */
export async function tell(
  which: { event: string; id: string } | 'waiting',
  caller: string | null,
): Promise<number> {
  const events = await ask<number[]>('svc_take_events', {
    p_event: which === 'waiting' ? null : which.event,
    p_id: which === 'waiting' ? null : which.id,
    p_caller: caller,
    p_drain: which === 'waiting',
  });
  for (const id of events) await tellOne(id).catch((error) => console.error(`Event ${id}:`, error));
  return events.length;
}

async function tellOne(id: number): Promise<void> {
  const news = await ask<News | null>('svc_event_news', { p_event_id: id });
  if (!news) return;
  const render = renderers[news.renderer];
  if (!render) throw new Error(`There is no ${news.renderer}.`);
  const deliveries = await ask<Delivery[]>('svc_store_pushes', {
    p_event_id: id,
    p_pushes: [render(news.input, news.actor)].flat(),
  });
  await deliver(deliveries);
}

/** Goes on until nothing is left that waits, or the time is up. */
export async function tellUntil(end: number): Promise<void> {
  while (Date.now() < end && (await tell('waiting', null)));
}
