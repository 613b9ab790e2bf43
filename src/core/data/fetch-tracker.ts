import { realTimers, type Timer } from '@/platform/timers';
import type { Moment } from './focus-cache';

type Key = string | undefined;

/** Names one fetch of a loader. */
export type FetchStamp = { seq: number; key: Key; generation: number; startedAt: Moment };
export type FetchTracker = ReturnType<typeof createFetchTracker>;

/** Tells which results of a loader still count: those for its present subject and user that are newer than what shows. */
export function createFetchTracker(generation: () => number, initialKey?: string) {
  let key: Key = initialKey;
  let seq = 0;
  /** The newest fetch whose result shows, or the last one for the subject before. */
  let shown = 0;
  let written = 0;
  const isOfNow = (stamp: FetchStamp) =>
    stamp.key === key && (key === undefined || stamp.generation === generation());

  return {
    get key() {
      return key;
    },
    begin(startedAt: Moment): FetchStamp {
      seq += 1;
      return { seq, key, generation: generation(), startedAt };
    },
    /** From now on the loader fetches something else; what still runs is dropped. */
    moveTo(next: Key): void {
      key = next;
      shown = seq;
    },
    accepts: (stamp: FetchStamp) => isOfNow(stamp) && stamp.seq > shown,
    noteShown(stamp: FetchStamp): void {
      shown = stamp.seq;
    },
    isLatest: (stamp: FetchStamp) => stamp.seq === seq,
    acceptsWrite: (stamp: FetchStamp) => stamp.key !== undefined && isOfNow(stamp) && stamp.seq >= written,
    noteWritten(stamp: FetchStamp): void {
      written = Math.max(written, stamp.seq);
    },
  };
}

/** Whether the data shown belongs to the former key. A key that becomes known keeps what is shown. */
export const shouldResetForKeyChange = (previous: Key, next: Key) =>
  previous !== undefined && previous !== next;

/** Merges all requests of one delay into one run of the action. */
export function createCoalescer(action: () => void, delayMs: number, timers = realTimers) {
  let pending: Timer | null = null;
  return {
    request(): void {
      pending ??= timers.set(() => {
        pending = null;
        action();
      }, delayMs);
    },
    cancel(): void {
      if (pending !== null) timers.clear(pending);
      pending = null;
    },
  };
}
