import { whenSessionEnds } from '@/core/session/session-end';

/** How long a half-filled sheet is kept. */
export const DRAFT_TTL_MS = 60_000;

type DraftEntry = { value: unknown; savedAt: number; ttl: number };
type KeyPart = string | number | boolean | null | undefined;

/** In memory only: drafts do not outlive the run. */
const drafts = new Map<string, DraftEntry>();

export const draftKey = (kind: string, ...parts: KeyPart[]) =>
  [kind, ...parts.map((part) => (part === 0 ? '0' : part ? String(part) : '-'))].join('|');

export function saveDraft(key: string, value: unknown, savedAt = Date.now(), ttl = DRAFT_TTL_MS): void {
  drafts.set(key, { value, savedAt, ttl });
}

export function readDraft<T>(key: string, now = Date.now()): T | null {
  const entry = drafts.get(key);
  if (!entry) return null;
  if (now - entry.savedAt <= entry.ttl) return entry.value as T;
  drafts.delete(key);
  return null;
}

export const clearDraft = (key: string) => void drafts.delete(key);

let clears = 0;

export function clearAllDrafts(): void {
  clears += 1;
  drafts.clear();
}

/** A sheet that was opened before the last clear stores nothing when it closes: its user has signed out. */
export const draftClears = () => clears;

whenSessionEnds(clearAllDrafts);

export const draftCount = () => drafts.size;
