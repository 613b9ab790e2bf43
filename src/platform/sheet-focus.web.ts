import { useEffect, useLayoutEffect, useState } from 'react';
import { BEHIND_SHEETS, keepPlace, SHEET_WORDS } from './page-focus';
import type * as phone from './sheet-focus';

/** What each sheet was opened from, the nearest first. */
const openers = new WeakMap<Element, HTMLElement[]>();

/** The pressed button, and what opened the sheet that it stands in: a question takes the place of its menu. */
function opening(): HTMLElement[] {
  // A button that works until its sheet comes takes no presses meanwhile, and has lost the focus by then.
  const busy = document.activeElement === document.body && document.querySelector('button[aria-busy=true]');
  const pressed = (busy || document.activeElement) as HTMLElement | null;
  const around = pressed?.closest('[role="dialog"]');
  return pressed ? [pressed, ...((around && openers.get(around)) ?? [])] : [];
}

/** Takes the focus into the sheet, and gives it back to what opened it. */
export const useSheetFocus: typeof phone.useSheetFocus = (name) => {
  // Asked for while drawing: a field inside may take the focus before any effect runs.
  const [from] = useState(opening);
  useEffect(
    () => () => {
      if (document.activeElement !== document.body) return;
      from.find(({ isConnected }) => isConnected)?.focus({ preventScroll: true });
    },
    [from],
  );
  // biome-ignore lint/correctness/useExhaustiveDependencies: under another name it has become another sheet
  useEffect(() => {
    const frame = requestAnimationFrame(() => {
      const sheet = topSheet();
      if (sheet) openers.set(sheet, from);
      if (!sheet || sheet.contains(document.activeElement)) return;
      if (document.getElementById(SHEET_WORDS)) sheet.setAttribute('aria-describedby', SHEET_WORDS);
      sheet.focus({ preventScroll: true });
    });
    return () => cancelAnimationFrame(frame);
  }, [name]);
};

/** Neither the keyboard nor a screen reader leaves the sheet, also when the pressed button has gone. */
export const useSheetHold: typeof phone.useSheetHold = () => {
  // A layout effect, as that ends first: what opened the sheet can take the focus only once it is free again.
  useLayoutEffect(() => {
    holdBehind(1);
    return () => holdBehind(-1);
  }, []);
  useEffect(() => {
    let letGo: (() => void) | undefined;
    const frame = requestAnimationFrame(() => {
      const sheet = topSheet();
      letGo = sheet && keepPlace(sheet);
    });
    return () => {
      cancelAnimationFrame(frame);
      letGo?.();
    };
  }, []);
};

const topSheet = () => [...document.querySelectorAll<HTMLElement>('[role="dialog"]')].at(-1);

let sheets = 0;

function holdBehind(change: 1 | -1): void {
  sheets += change;
  const behind = document.getElementById(BEHIND_SHEETS);
  if (behind) behind.inert = sheets > 0;
}
