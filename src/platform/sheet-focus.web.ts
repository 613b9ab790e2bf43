import { useEffect, useState } from 'react';
import type * as phone from './sheet-focus';

/** Takes the focus into the sheet, and gives it back to what opened it. */
export const useSheetFocus: typeof phone.useSheetFocus = () => {
  // Asked for while drawing: a field inside may take the focus before any effect runs.
  const [opener] = useState(() => document.activeElement as HTMLElement | null);
  useEffect(() => {
    const frame = requestAnimationFrame(() => {
      const sheet = [...document.querySelectorAll<HTMLElement>('[role="dialog"]')].at(-1);
      if (!sheet || sheet.contains(document.activeElement)) return;
      sheet.style.outline = 'none';
      sheet.focus({ preventScroll: true });
    });
    return () => {
      cancelAnimationFrame(frame);
      if (document.activeElement === document.body) opener?.focus({ preventScroll: true });
    };
  }, [opener]);
};
