import { useEffect, useState } from 'react';
import { useSteady } from '../base/use-steady';
import { isAnySheetUp } from '../sheets/sheet-tracker';
import { undoTime } from './undo-store';

/** How long a toast stays. */
const TOAST_MS = 2500;
/** Two lines take longer to read. */
const TWO_LINES_MS = 4000;
/** A line holds about so many letters. */
const LINE_LETTERS = 45;

type Content = { message: string; line?: string; action?: object };

/** A button must be read, decided on and reached. */
function toastTime({ message, line, action }: Content): number {
  if (action) return undoTime();
  return line || message.length > LINE_LETTERS ? TWO_LINES_MS : TOAST_MS;
}

/** Tells when the time of a toast that says this is over. A button under a sheet gets its time anew. */
export function useToastEnd(toast: Content, onEnd: () => void): void {
  const [time] = useState(() => toastTime(toast));
  const isOver = useSteady(() => !toast.action || !isAnySheetUp());
  const end = useSteady(onEnd);
  useEffect(() => {
    const timer = setInterval(() => isOver() && end(), time);
    return () => clearInterval(timer);
  }, [time, isOver, end]);
}
