/** A burst is over when nothing has come for this long … */
const BURST_QUIET_MS = 300;
/** … and is handed on after this long in any case. */
const BURST_MAX_MS = 1000;

type Timers<Handle> = {
  set: (callback: () => void, ms: number) => Handle;
  clear: (handle: Handle) => void;
};

type SystemTimer = ReturnType<typeof setTimeout>;
const SYSTEM_TIMERS: Timers<SystemTimer> = {
  set: (callback, ms) => setTimeout(callback, ms),
  clear: (handle) => clearTimeout(handle),
};

export type BurstWindow<Event> = { push: (event: Event) => void; cancel: () => void };

/** Gathers events that come quickly one after another, and hands them on together. */
export function createBurstWindow<Event, Handle = SystemTimer>(
  flush: (events: Event[]) => void,
  { quietMs = BURST_QUIET_MS, maxMs = BURST_MAX_MS }: { quietMs?: number; maxMs?: number } = {},
  timers: Timers<Handle> = SYSTEM_TIMERS as unknown as Timers<Handle>,
): BurstWindow<Event> {
  let waiting: Event[] = [];
  let quiet: Handle | null = null;
  let most: Handle | null = null;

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
