import { useEffect, useMemo, useRef, useState } from 'react';
import { useGone } from '@/ui/base/use-gone';
import { clearDraft, DRAFT_TTL_MS, draftClears, readDraft, saveDraft } from './draft-store';

export type SheetDraft<T> = {
  /** What an earlier opening left behind: fill the fields from it. */
  initial: T | null;
  /** Show "Draft restored". */
  restored: boolean;
  /** Forgets the stored draft; the sheet empties its fields. */
  clear: () => void;
  /** The sheet's action has succeeded: nothing stays behind. */
  commit: () => void;
  update: (value: T, empty: boolean) => void;
  /** For what could not be sent after the sheet had closed: the next opening has it again. */
  putBack: (withLost: (left: T | null) => T) => void;
};

/** Keeps what was typed in a sheet for a short time after it closes; a sheet without a key keeps nothing. */
export function useSheetDraft<T>(
  sheetKey: string | null | undefined,
  { ttl = DRAFT_TTL_MS }: { ttl?: number } = {},
): SheetDraft<T> {
  // Taken once: a later change of either while the sheet is open is ignored.
  const [opened] = useState(() => ({
    key: sheetKey || null,
    ttl,
    clears: draftClears(),
    initial: sheetKey ? readDraft<T>(sheetKey) : null,
  }));
  const [restored, setRestored] = useState(opened.initial !== null);
  const latest = useRef<{ value: T; empty: boolean } | null>(null);
  const committed = useRef(false);
  const closed = useGone();

  useEffect(() => {
    return () => {
      if (!opened.key || opened.clears !== draftClears()) return;
      const last = latest.current;
      if (committed.current || !last || last.empty) clearDraft(opened.key);
      else saveDraft(opened.key, last.value, Date.now(), opened.ttl);
    };
  }, [opened]);

  return useMemo(() => {
    const forget = () => {
      if (opened.key) clearDraft(opened.key);
      setRestored(false);
    };
    return {
      initial: opened.initial,
      restored,
      clear: forget,
      commit: () => {
        committed.current = true;
        forget();
      },
      update: (value, empty) => {
        latest.current = { value, empty };
      },
      putBack: (withLost) => {
        if (!closed.current || !opened.key || opened.clears !== draftClears()) return;
        saveDraft(opened.key, withLost(readDraft<T>(opened.key)), Date.now(), opened.ttl);
      },
    };
  }, [opened, restored, closed]);
}

/** Hands the form's present value to its draft after every render. */
export function useKeepDraft<T>(draft: SheetDraft<T>, value: T, empty: boolean): void {
  useEffect(() => draft.update(value, empty));
}
