type Key = string | undefined;

/** Names one fetch of a loader. */
export type FetchStamp = { seq: number; key: Key; generation: number; startedAt: number };
export type FetchTracker = ReturnType<typeof createFetchTracker>;

/** Tells which results of a loader still count: those of its newest fetch, for its present key and user. */
export function createFetchTracker(generation: () => number, initialKey?: string) {
  let key: Key = initialKey;
  let seq = 0;
  let written = 0;
  const isOfNow = (stamp: FetchStamp) => stamp.key === key && stamp.generation === generation();

  return {
    get key() {
      return key;
    },
    begin(next: Key, startedAt: number): FetchStamp {
      key = next;
      seq += 1;
      return { seq, key, generation: generation(), startedAt };
    },
    moveTo(next: Key): void {
      if (next === key) return;
      key = next;
      seq += 1;
    },
    /** Without any key nothing is refused here: see `isLatest`. */
    accepts(stamp: FetchStamp): boolean {
      if (stamp.key === undefined && key === undefined) return true;
      return isOfNow(stamp) && stamp.seq === seq;
    },
    /** Also without a key only the newest fetch may show its result. */
    isLatest: (stamp: FetchStamp) => stamp.seq === seq,
    acceptsWrite: (stamp: FetchStamp) => stamp.key !== undefined && isOfNow(stamp) && stamp.seq >= written,
    noteWritten(stamp: FetchStamp): void {
      written = Math.max(written, stamp.seq);
    },
  };
}

export const acceptsResult = (a: Pick<FetchStamp, 'seq' | 'key'>, b: Pick<FetchStamp, 'seq' | 'key'>) =>
  a.seq === b.seq && a.key === b.key;

/** Whether the data shown belongs to the former key. A key that becomes known keeps what is shown. */
export const shouldResetForKeyChange = (previous: Key, next: Key) =>
  previous !== undefined && previous !== next;

type Timer = ReturnType<typeof setTimeout>;
export const realTimers = {
  set: (run: () => void, ms: number): Timer => setTimeout(run, ms),
  clear: (timer: Timer) => clearTimeout(timer),
};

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
