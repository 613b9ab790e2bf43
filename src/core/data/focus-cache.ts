import { whenSessionEnds } from '@/core/session/session-end';
import { appBuild } from '@/platform/app-build';
import { onComingBack } from '@/platform/app-front';
import { onNetworkBack } from '@/platform/network-back';
import { plainStore } from '@/platform/plain-store';
import { createSignal } from '@/platform/signal';
import { dataChanged, onDataChanged } from './data-changed';

const FOCUS_CACHE_PREFIX = 'hovi:focus:v1:';
export const DEFAULT_MIN_REFETCH_MS = 30_000;
/** In 16-bit text units. */
export const MAX_PERSIST_CHARS = 200_000;
const MEMORY_MAX = 50;
const MAP_MARKER = '@@hovi:map';

/**
 * When a fetch began. Its order among fetches and writes is counted, since a phone's clock can be put back; the time
 * tells its age.
 */
export type Moment = { order: number; time: number };

/** `at` is the moment the fetch began: a write during the fetch leaves its result stale. */
export type CacheEntry = { data: unknown; at: Moment };

type Storage = {
  getItem(key: string): Promise<string | null>;
  setItem(key: string, value: string): Promise<void>;
  getAllKeys(): Promise<readonly string[]>;
  multiRemove(keys: string[]): Promise<void>;
};

/** What lies on the phone, with the build of the app that has written it. */
type Kept = { build: string; data: unknown };

/** From least to most recently used. */
const memory = new Map<string, CacheEntry>();
const written = createSignal<[key: string]>();
/** Hears of each result that any screen has loaded. */
export const onMemoryWritten = written.listen;
let storage: Storage = plainStore;
let order = 0;
let changedAt = 0;
let generation = 0;
let watching = false;

onDataChanged(() => markChanged());
whenSessionEnds(() => void clearFocusCache());

export function thisMoment(): Moment {
  order += 1;
  return { order, time: Date.now() };
}

export function configureFocusCache(options: { storage?: Storage }): void {
  if (options.storage) storage = options.storage;
}

export function readMemory(key: string): CacheEntry | null {
  const entry = memory.get(key);
  if (!entry) return null;
  memory.delete(key);
  memory.set(key, entry);
  return entry;
}

export function writeMemory(key: string, data: unknown, at = thisMoment()): void {
  if ((memory.get(key)?.at.order ?? 0) > at.order) return;
  memory.delete(key);
  memory.set(key, { data, at });
  for (const oldest of memory.keys()) {
    if (memory.size <= MEMORY_MAX) break;
    memory.delete(oldest);
  }
  written.raise(key);
}

export function shouldRefetch(
  key: string,
  minRefetchMs: number,
  { forced = false, now = Date.now() }: { forced?: boolean; now?: number } = {},
): boolean {
  const entry = memory.get(key);
  if (forced || !entry || changedSince(entry.at)) return true;
  const age = now - entry.at.time;
  return age < 0 || age >= minRefetchMs;
}

export function markChanged(): void {
  changedAt = thisMoment().order;
}
export const changedSince = (at: Moment) => at.order < changedAt;

/** Raised at every clear; results of fetches from before are dropped. */
export const cacheGeneration = () => generation;

/** A fresh start of the memory layer; what is stored on the phone stays. */
export function resetFocusCacheMemory(): void {
  memory.clear();
  changedAt = 0;
  generation = 0;
}

/**
 * What was last kept under a key. What another build of the app has written may have another form: it counts only where
 * the caller takes `anyBuild`, and makes up for what it lacks.
 */
export async function readPersisted(key: string, { anyBuild = false } = {}): Promise<unknown> {
  try {
    const kept = deserialise(await storage.getItem(FOCUS_CACHE_PREFIX + key)) as Kept | null;
    return (anyBuild || kept?.build === appBuild) && kept?.data !== undefined ? kept.data : null;
  } catch {
    return null;
  }
}

/** Of `longList` in the data, newest first, no more rows are kept than there is room for. */
export async function writePersisted(key: string, data: unknown, longList?: string): Promise<void> {
  const text = textThatFits(data, longList);
  if (text === null) return;
  const kept = `{"build":${JSON.stringify(appBuild)},"data":${text}}`;
  // Without any room the older text stays.
  await withRoom(() => storage.setItem(FOCUS_CACHE_PREFIX + key, kept)).catch(() => {});
}

/** Without these nothing can be done where there is no network, or something typed would be lost. */
const NEEDED = /^(session|group|not-added):/;

/** Writes to the phone's store. When that is full, what is there only to be shown gives way. */
export async function withRoom(write: () => Promise<void>): Promise<void> {
  try {
    await write();
  } catch {
    await forgetKept((key) => !NEEDED.test(key));
    await write();
  }
}

/** The keys of all that lies on the phone. */
export const keptKeys = async (): Promise<string[]> =>
  (await storage.getAllKeys())
    .filter((key) => key.startsWith(FOCUS_CACHE_PREFIX))
    .map((key) => key.slice(FOCUS_CACHE_PREFIX.length));

async function forgetKept(goes: (key: string) => boolean): Promise<void> {
  const keys = (await keptKeys()).filter(goes);
  if (keys.length) await storage.multiRemove(keys.map((key) => FOCUS_CACHE_PREFIX + key));
}

/** Forgets a group that the user is no longer in, with all that is known of it: its keys end with its id. */
export async function forgetGroup(groupId: string): Promise<void> {
  const isOfGroup = (key: string) => key.endsWith(`:${groupId}`);
  for (const key of [...memory.keys()].filter(isOfGroup)) memory.delete(key);
  await forgetKept(isOfGroup).catch(() => {});
}

/** JSON that also holds maps. */
export function serialise(value: unknown): string | null {
  try {
    const text = JSON.stringify(value, (_, part) =>
      part instanceof Map ? { [MAP_MARKER]: [...part] } : part,
    ) as string | undefined;
    return text ?? null;
  } catch {
    return null;
  }
}

export function deserialise(text: string | null | undefined): unknown {
  if (!text) return null;
  try {
    return JSON.parse(text, (_, part) => {
      const isMap =
        typeof part === 'object' &&
        part !== null &&
        Object.keys(part).length === 1 &&
        Array.isArray(part[MAP_MARKER]);
      return isMap ? new Map(part[MAP_MARKER]) : part;
    });
  } catch {
    return null;
  }
}

function textThatFits(data: unknown, longList?: string): string | null {
  const text = serialise(data);
  if (text === null || text.length <= MAX_PERSIST_CHARS) return text;
  const rows = longList && (data as Record<string, unknown[]>)[longList];
  if (!rows?.length) return null;
  const fewer = Math.floor((0.9 * rows.length * MAX_PERSIST_CHARS) / text.length);
  return textThatFits({ ...(data as object), [longList!]: rows.slice(0, fewer) }, longList);
}

/** Forgets everything, in memory and on the phone: nothing of one user may reach the next. */
export async function clearFocusCache(): Promise<void> {
  generation += 1;
  memory.clear();
  // The next clear removes what is left.
  await forgetKept(() => true).catch(() => {});
}

/** From the first keyed loader on: data counts as old when the app or its network comes back. */
export function watchForCacheReset(): void {
  if (watching) return;
  watching = true;
  onComingBack(dataChanged);
  onNetworkBack(dataChanged);
}

export const ledgerCacheKey = (userId: string) => `personal-ledger:${userId}`;
/** An expense as it was sent, for its receipt. */
export const sentExpenseKey = (expenseId: string) => `sent-expense:${expenseId}`;
