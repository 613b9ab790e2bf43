/** One thing that happened: a screen shown, an error, a failed request, or a problem text the user saw. */
export type TrailEntry = {
  /** Milliseconds since the epoch. */
  t: number;
  k: 'page' | 'error' | 'request' | 'wall';
  m: string;
  /** The screen it happened on, as a route pattern. */
  u?: string;
  /** The HTTP status of a failed request. */
  s?: number;
  /** An error's stack. */
  d?: string;
  /** How many times in a row, from the second time on. */
  n?: number;
};

/** A problem waiting to be told to the maker. */
export type Wall = Omit<TrailEntry, 't' | 'n'>;
