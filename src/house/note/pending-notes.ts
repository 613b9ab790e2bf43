import { createSharedValue } from '@/core/data/shared-value';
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

/** By group. */
const notes = createSharedValue<ReadonlyMap<string, PendingNote>>(new Map());
whenSessionEnds(() => notes.set(new Map()));

/** Null: nothing is pending any more. */
export function setPendingNote(groupId: string, entry: PendingNote | null): void {
  const next = new Map(notes.get());
  if (entry) next.set(groupId, entry);
  else next.delete(groupId);
  notes.set(next);
}

/** What a group's note is about to be: it shows before the backend has it. */
export const usePendingNote = (groupId: string): PendingNote | undefined => notes.useValue().get(groupId);
