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
  const rows: string[] = [];
  for (const id of events) {
    await fileOne(id).then(
      (filed) => rows.push(...filed),
      (error) => console.error(`Event ${id}:`, error),
    );
  }
  // Only now: what is told last may take back what came before, and phones show how much is unread.
  if (rows.length) {
    await ask<Delivery[]>('svc_pushes', { p_rows: rows })
      .then(deliver)
      .catch((error) => console.error(error));
  }
  return events.length;
}

/** Answers the inbox rows that phones are to tell of. */
async function fileOne(id: number): Promise<string[]> {
  const news = await ask<News | null>('svc_event_news', { p_event_id: id });
  if (!news) return [];
  const render = renderers[news.renderer];
  if (!render) throw new Error(`There is no ${news.renderer}.`);
  return ask<string[]>('svc_store_pushes', {
    p_event_id: id,
    p_pushes: [render(news.input, news.actor)].flat(),
  });
}

/** Goes on until nothing is left that waits, or the time is up. */
export async function tellUntil(end: number): Promise<void> {
  while (Date.now() < end && (await tell('waiting', null)));
}
