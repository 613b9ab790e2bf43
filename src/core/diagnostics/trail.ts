/*
 * Turns reports of pages, errors, requests and walls into two lists held in one closure: recent
 * entries and walls waiting to be posted. All four kinds pass through `recordTrail`; all but pages
 * go on to `queueWall`, which mutes repeats. `rilvaPage` also sets the screen that later problems
 * carry when they name none, so it has to run before them. Nothing here starts a flush: the queue
 * waits until someone calls `flushWalls`.
 */
import { REQUEST_TIMEOUT_MS, RILVA_API, RILVA_SITE_KEY } from '@/core/feedback-service/client';
import { requestPath, scrub } from './scrub';
import type { TrailEntry, Wall } from './trail-entry';

export const TRAIL_WINDOW_MS = 1_800_000;
const TRAIL_MAX = 60;
export const M_MAX = 300;
const D_MAX = 1000;
export const WALL_REPEAT_MS = 600_000;
const WALLS_PER_CALL = 10;
export const WALLS_QUEUE_MAX = 30;
const MUTED_MAX = 200;

export type RilvaTrail = ReturnType<typeof createRilvaTrail>;

/**
 * A short memory of what just happened, which goes with a feedback report, and the queue of problem walls for
 * the maker. Everything in it is scrubbed and clipped, and nothing here fails towards its caller.
 */
export function createRilvaTrail() {
  let entries: TrailEntry[] = [];
  let walls: Wall[] = [];
  const lastQueued = new Map<string, number>();
  /** Null until the service has said whether it wants walls. */
  let on: boolean | null = null;
  let sending = false;
  let screen: string | undefined;

  function recordTrail(entry: Wall, time = Date.now()): void {
    const clipped = clip(entry);
    entries = entries.filter(({ t }) => t >= time - TRAIL_WINDOW_MS);
    const newest = entries.at(-1);
    if (newest && isSame(newest, clipped)) {
      // The merged entry takes the newest time, so a problem that goes on stays inside the window.
      // The first repeat sets `n` to 2.
      entries[entries.length - 1] = { ...newest, t: time, n: (newest.n ?? 1) + 1 };
    } else {
      entries = [...entries, { t: time, ...clipped }].slice(-TRAIL_MAX);
    }
  }

  function queueWall(entry: Wall, time = Date.now()): void {
    // Null passes: walls collect before the service has answered.
    if (on === false) return;
    const wall = clip(entry);
    const key = [wall.k, wall.m, wall.u ?? ''].join('\0');
    const last = lastQueued.get(key);
    if (last !== undefined && time - last < WALL_REPEAT_MS) return;
    // Only a wall that is queued sets the time. Muted ones returned above, so a problem that never
    // stops is queued again every ten minutes.
    lastQueued.set(key, time);
    // Only expired keys go; those still muting stay, even if the map remains above the limit.
    if (lastQueued.size > MUTED_MAX) {
      for (const [old, queuedAt] of lastQueued) {
        if (time - queuedAt >= WALL_REPEAT_MS) lastQueued.delete(old);
      }
    }
    walls = [...walls, wall].slice(-WALLS_QUEUE_MAX);
  }

  function recordProblem(entry: Wall, time?: number): void {
    recordTrail(entry, time);
    queueWall(entry, time);
  }

  return {
    recordTrail,
    queueWall,
    currentScreen: () => screen,
    queued: () => [...walls],
    wallsOn: () => on,

    setWallsOn(wanted: boolean): void {
      on = wanted;
      // The waiting walls are dropped, while the trail keeps its entries for feedback reports.
      if (!wanted) walls = [];
    },

    /** The entries that go with a feedback report. */
    trailForSend: (now = Date.now()): TrailEntry[] =>
      entries
        .filter(({ t }) => t >= now - TRAIL_WINDOW_MS && t <= now)
        .slice(-TRAIL_MAX)
        .map((entry) => ({ t: entry.t, ...clip(entry), ...(entry.n ? { n: entry.n } : {}) })),

    rilvaPage(route: string | null | undefined, time?: number): void {
      // An empty route clears the screen, and later problems then carry none.
      screen = route || undefined;
      if (screen) recordTrail({ k: 'page', m: screen, u: screen }, time);
    },

    // In this method `on` is a screen and hides the outer switch of that name.
    rilvaError(error: unknown, on?: string, time?: number): void {
      const { text, stack } = describe(error);
      const m = scrub(text).trim() || 'Error';
      recordProblem({ k: 'error', m, u: on ?? screen, d: stack && scrub(stack) }, time);
    },

    /** A request that failed; without a status it did not connect. */
    rilvaRequest(
      method: string | null | undefined,
      address: string,
      status?: number,
      on?: string,
      time?: number,
    ): void {
      const outcome = status === undefined ? 'failed to connect' : `answered ${status}`;
      const m = `${(method || 'GET').toUpperCase()} ${requestPath(address)} ${outcome}`;
      recordProblem({ k: 'request', m, u: on ?? screen, s: status }, time);
    },

    /** A problem text that the user was shown. */
    rilvaWall(text: string, on?: string, time?: number): void {
      const m = scrub(text.trim());
      if (m) recordProblem({ k: 'wall', m, u: on ?? screen }, time);
    },

    /** Sends the oldest waiting walls; those that did not get through stay for the next try. */
    async flushWalls({
      siteKey = RILVA_SITE_KEY,
      reporterId,
      fetchImpl = fetch,
    }: {
      siteKey?: string;
      reporterId: string;
      fetchImpl?: typeof fetch;
    }): Promise<void> {
      // A second call during a request returns at once; otherwise it would post the same walls
      // again.
      if (sending || !walls.length) return;
      sending = true;
      // Held by identity, not by count, because walls queued during the request can push these off
      // the front.
      const sent = new Set(walls.slice(0, WALLS_PER_CALL));
      const abort = new AbortController();
      // The abort makes the fetch reject, so a timeout counts as no answer and the walls stay.
      const timer = setTimeout(() => abort.abort(), REQUEST_TIMEOUT_MS);
      try {
        const { status } = await fetchImpl(`${RILVA_API}/v1/walls`, {
          method: 'POST',
          headers: { 'Content-Type': 'application/json', Accept: 'application/json' },
          body: JSON.stringify({ site_key: siteKey, reporter_id: reporterId, walls: [...sent] }),
          signal: abort.signal,
        });
        // Other refusals, such as 400, also remove the batch; as the oldest go first, it would
        // otherwise be sent again each time.
        if (status !== 429 && status < 500) walls = walls.filter((wall) => !sent.has(wall));
      } catch {
        // No answer: they stay for the next try.
      } finally {
        clearTimeout(timer);
        sending = false;
      }
    },
  };
}

/**
 * The ellipsis counts towards the limit: 301 characters with a limit of 300 become 299 and "…".
 */
const shorten = (text: string, most: number) => (text.length > most ? `${text.slice(0, most - 1)}…` : text);

/**
 * Empty fields are left out altogether, but a status of 0 is kept, hence the `typeof` test.
 */
function clip({ k, m, u, s, d }: Wall): Wall {
  return {
    k,
    m: shorten(m, M_MAX),
    ...(u ? { u: shorten(u, M_MAX) } : {}),
    ...(typeof s === 'number' ? { s } : {}),
    ...(d ? { d: shorten(d, D_MAX) } : {}),
  };
}

/**
 * Compares clipped values and ignores time and count. The stack counts, so equal messages from
 * different places stay apart.
 */
const isSame = (a: Wall, b: Wall) => a.k === b.k && a.m === b.m && a.u === b.u && a.s === b.s && a.d === b.d;

/**
 * Takes whatever was thrown. A plain object with code "E1" and message "No room" gives "E1: No
 * room"; null gives "Unknown error".
 */
function describe(error: unknown): { text: string; stack?: string } {
  if (error instanceof Error)
    return { text: `${error.name || 'Error'}: ${error.message}`, stack: error.stack };
  if (typeof error === 'string') return { text: error };
  const { message, code } = (error ?? {}) as { message?: unknown; code?: unknown };
  if (typeof message !== 'string') return { text: 'Unknown error' };
  return { text: `${typeof code === 'string' && code ? code : 'Error'}: ${message}` };
}

/**
 * One trail for the whole app. Its functions use the closure and not `this`, so they can be
 * exported on their own.
 */
const trail = createRilvaTrail();
export const { rilvaPage, rilvaError, rilvaRequest, rilvaWall, trailForSend } = trail;
export const defaultTrail: RilvaTrail = trail;
