import { whenSessionEnds } from '@/core/session/session-end';
import { onComingBack } from '@/platform/app-front';
import { onNetworkBack } from '@/platform/network-back';
import { plainStore } from '@/platform/plain-store';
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

/** From least to most recently used. */
const memory = new Map<string, CacheEntry>();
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

export async function readPersisted(key: string): Promise<unknown> {
  try {
    return deserialise(await storage.getItem(FOCUS_CACHE_PREFIX + key));
  } catch {
    return null;
  }
}

export async function writePersisted(key: string, value: unknown): Promise<void> {
  const text = serialise(value);
  if (text === null || tooBigToPersist(text)) return;
  try {
    await storage.setItem(FOCUS_CACHE_PREFIX + key, text);
  } catch {
    // The older text stays.
  }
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

const tooBigToPersist = (text: string) => text.length > MAX_PERSIST_CHARS;

/** Forgets everything, in memory and on the phone: nothing of one user may reach the next. */
export async function clearFocusCache(): Promise<void> {
  generation += 1;
  memory.clear();
  try {
    const keys = (await storage.getAllKeys()).filter((key) => key.startsWith(FOCUS_CACHE_PREFIX));
    if (keys.length) await storage.multiRemove(keys);
  } catch {
    // The next clear removes what is left.
  }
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
