import { realTimers, type Timer } from '@/platform/timers';

/** The longest that a follow-up step waits for a sheet that doesn't report its going. */
export const SHEET_GONE_CEILING_MS = 1200;

/** Knows which sheets are up, and holds back follow-up steps until none is. */
export function createSheetTracker(timers = realTimers) {
  const up = new Set<string>();
  let waiting: (() => void)[] = [];
  let timer: Timer | null = null;

  function flush() {
    if (timer !== null) timers.clear(timer);
    timer = null;
    const batch = waiting;
    waiting = [];
    for (const action of batch) action();
  }

  return {
    shown(id: string) {
      up.add(id);
    },
    gone(id: string) {
      up.delete(id);
      if (up.size === 0 && waiting.length > 0) flush();
    },
    afterSheets(action: () => void) {
      waiting.push(action);
      timer ??= timers.set(flush, up.size === 0 ? 0 : SHEET_GONE_CEILING_MS);
    },
    isAnyUp: () => up.size > 0,
  };
}

const tracker = createSheetTracker();

export const sheetShown = tracker.shown;
export const sheetGone = tracker.gone;
export const isAnySheetUp = tracker.isAnyUp;

/**
 * Runs a step once no sheet is up: the next sheet, a toast, a navigation. Never within this call, and at most 1.2
 * seconds after the first step that waits.
 */
export const afterSheets = tracker.afterSheets;

/** The same to wait for. */
export const sheetsGone = () => new Promise<void>(afterSheets);
