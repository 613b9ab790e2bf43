import * as catalogue from '../../../src/core/push-events.ts';
import { ask } from './backend.ts';
import { type Delivery, deliver } from './deliver.ts';

/** Something that happened, with what its notification needs to know. */
type TakenEvent = {
  id: number;
  event: string;
  renderer: string;
  actor: string | null;
  input: never;
};

type Renderer = (input: never, actor: string | null) => catalogue.RenderedPush | catalogue.RenderedPush[];

/**
 * Tells people what the database has noted down: the events of one name and subject, or all that wait. An event that
 * fails stays noted and is taken up again by the next run.
 */
export async function tell(
  which: { event: string; id: string } | 'waiting',
  caller: string | null,
): Promise<void> {
  const events = await ask<TakenEvent[]>('svc_take_events', {
    p_event: which === 'waiting' ? null : which.event,
    p_id: which === 'waiting' ? null : which.id,
    p_caller: caller,
    p_drain: which === 'waiting',
  });
  for (const event of events) await tellOne(event).catch((error) => console.error(event.event, error));
}

async function tellOne({ id, renderer, input, actor }: TakenEvent): Promise<void> {
  const render = (catalogue as unknown as Record<string, Renderer | undefined>)[renderer];
  if (!render) throw new Error(`There is no ${renderer}.`);
  const deliveries = await ask<Delivery[]>('svc_store_pushes', {
    p_event_id: id,
    p_pushes: [render(input, actor)].flat(),
  });
  await deliver(deliveries);
}
