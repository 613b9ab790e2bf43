import { useSyncExternalStore } from 'react';
import { whenSessionEnds } from '@/core/session/session-end';

/** A note that is being saved, or could not be. */
export type PendingNote = {
  /** Empty when the note is being cleared. */
  note: string;
  /** The note that it was to take the place of. */
  before: string;
  /** The writer. */
  by: string;
  /** When saving began. */
  at: string;
  failed?: true;
  /** On a failed one: saves it again. Absent when somebody else has changed the note meanwhile. */
  retry?: () => void;
};

const notes = new Map<string, PendingNote>();
const listeners = new Set<() => void>();
whenSessionEnds(() => notes.clear());

/** Null: nothing is pending any more. */
export function setPendingNote(groupId: string, entry: PendingNote | null): void {
  if (entry) notes.set(groupId, entry);
  else notes.delete(groupId);
  for (const listener of [...listeners]) listener();
}

function subscribe(listener: () => void): () => void {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

/** What a group's note is about to be: it shows before the backend has it. */
export const usePendingNote = (groupId: string): PendingNote | undefined =>
  useSyncExternalStore(
    subscribe,
    () => notes.get(groupId),
    () => notes.get(groupId),
  );
