import { realTimers } from '@/platform/timers';

/** The done state that shows for an item while it is being saved, by the item's id. */
export type TickOverlay = ReadonlyMap<string, boolean>;

export const withOverlay = (overlay: TickOverlay, id: string, done: boolean): TickOverlay =>
  new Map(overlay).set(id, done);

export function withoutOverlay(overlay: TickOverlay, id: string): TickOverlay {
  if (!overlay.has(id)) return overlay;
  const rest = new Map(overlay);
  rest.delete(id);
  return rest;
}

/** What was added here follows the saved items, until it is among them itself. */
export function withAdded<Item extends { id: string }>(
  saved: readonly Item[],
  added: readonly Item[],
): readonly Item[] {
  const known = new Set(saved.map(({ id }) => id));
  const unsaved = added.filter(({ id }) => !known.has(id));
  return unsaved.length ? [...saved, ...unsaved] : saved;
}

/** The items as they show. Those that nobody ticks stay the same objects, so that their rows are not drawn again. */
export function withTicks<Item extends { id: string; done: boolean }>(
  items: readonly Item[],
  overlay: TickOverlay,
): readonly Item[] {
  if (!items.some(({ id }) => overlay.has(id))) return items;
  return items.map((item) => {
    const done = overlay.get(item.id);
    return done === undefined ? item : { ...item, done };
  });
}

/** Tells whether a write is still the latest of its key: only that one may end what shows for it. */
export function createLatestWrites() {
  const latest = new Map<string, number>();
  let count = 0;
  const isLatest = (key: string, token: number) => latest.get(key) === token;
  return {
    begin(key: string): number {
      count += 1;
      latest.set(key, count);
      return count;
    },
    isLatest,
    finish(key: string, token: number): void {
      if (isLatest(key, token)) latest.delete(key);
    },
  };
}

/** One timer for each key; a new one takes the place of the old. */
export function createTimerMap({ set, clear: cancel } = realTimers) {
  const timers = new Map<string, ReturnType<typeof set>>();
  const clear = (key: string) => {
    const timer = timers.get(key);
    if (timer !== undefined) cancel(timer);
    timers.delete(key);
  };
  return {
    start(key: string, run: () => void, ms: number): void {
      clear(key);
      const timer = set(() => {
        timers.delete(key);
        run();
      }, ms);
      timers.set(key, timer);
    },
    clear,
    clearAll: () => [...timers.keys()].forEach(clear),
    get size() {
      return timers.size;
    },
  };
}
