import { realTimers, type Timer } from '@/platform/timers';

/** A burst is over when nothing has come for this long … */
const BURST_QUIET_MS = 300;
/** … and is handed on after this long in any case. */
const BURST_MAX_MS = 1000;

export type BurstWindow<Event> = { push: (event: Event) => void; cancel: () => void };

/** Gathers events that come quickly one after another, and hands them on together. */
export function createBurstWindow<Event>(
  flush: (events: Event[]) => void,
  { quietMs = BURST_QUIET_MS, maxMs = BURST_MAX_MS }: { quietMs?: number; maxMs?: number } = {},
  timers = realTimers,
): BurstWindow<Event> {
  let waiting: Event[] = [];
  let quiet: Timer | null = null;
  let most: Timer | null = null;

  const cancel = () => {
    if (quiet !== null) timers.clear(quiet);
    if (most !== null) timers.clear(most);
    quiet = null;
    most = null;
    waiting = [];
  };
  const end = () => {
    const events = waiting;
    cancel();
    if (events.length) flush(events);
  };
  return {
    push(event) {
      waiting.push(event);
      most ??= timers.set(end, maxMs);
      if (quiet !== null) timers.clear(quiet);
      quiet = timers.set(end, quietMs);
    },
    cancel,
  };
}
