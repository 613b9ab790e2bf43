import { ask } from './backend.ts';
import { type Delivery, deliver } from './deliver.ts';

/** A step of an announcement, which goes to the phones once it is in every inbox. */
type Step = { id: string; pushes: Delivery[] | null };

/** Takes an announcement, or any left unfinished, into all inboxes and to as many phones as there is time for. */
export async function announceUntil(end: number, id: string | null): Promise<void> {
  for (;;) {
    const step = await ask<Step | null>('svc_announce_on', { p_id: id });
    if (!step) return;
    if (!step.pushes) continue;
    // The inboxes have it already: a batch that fails takes nothing away from the next.
    const taken = await deliver(step.pushes).catch((error) => {
      console.error(error);
      return 0;
    });
    if (taken) await ask('svc_announced', { p_id: step.id, p_phones: taken });
    if (Date.now() > end) return;
  }
}
