import { useIsFocused } from 'expo-router';
import { type PointerEvent, type ReactNode, useEffect, useRef, useState } from 'react';
import type { ViewStyle } from 'react-native';
import { useScreenLayer } from '@/platform/layers';
import { hasOpenedScreens } from '@/platform/once-per-press';
import { SHEET_WORDS } from '@/platform/page-focus';
import { colors, space } from '@/ui';
import { duration, ms } from '@/ui/base/motion';
import { SheetNameContext } from '@/ui/sheets/sheet-name';
import { goBackOr } from './leave';
import type { Presentation } from './presentation';
import { useToastsAboveSheet } from './room-above-sheet';

type SheetFrameProps = { presentation: Presentation; children: ReactNode };

/** A drag that leaves less than this part of the lowest height sends the sheet away. */
const KEPT_PART = 0.75;
const DOUBLE_PRESS_MS = 500;
const CURVE = 'cubic-bezier(0.2, 0.8, 0.2, 1)';

/** For browsers alone: a sheet at the bottom of the window, as high as its route asks. */
export function SheetFrame({ presentation, children }: SheetFrameProps) {
  const { sheetAllowedDetents, sheetCornerRadius, contentStyle } = presentation;
  const detents = Array.isArray(sheetAllowedDetents) ? sheetAllowedDetents : null;
  const [detent, setDetent] = useState(0);
  /** How far the sheet is away from its place: all of it while it comes and goes, and the finger's way in a drag. */
  const [shift, setShift] = useState<string | number>('100%');
  const panel = useRef<HTMLDivElement>(null);
  const focused = useIsFocused();

  useEffect(() => {
    const frame = requestAnimationFrame(() => setShift(0));
    return () => cancelAnimationFrame(frame);
  }, []);

  const leaving = useRef(false);
  const dismiss = () => {
    if (leaving.current) return;
    leaving.current = true;
    setShift('100%');
    setTimeout(() => {
      leaving.current = false;
      // Meanwhile the screen may have left by itself, and what is in front is another.
      if (inFront.current) goBackOr('/');
      // A screen that holds its user back keeps its sheet.
      setShift(0);
    }, ms(duration.fast));
  };
  const inFront = useRef(focused);
  useEffect(() => {
    inFront.current = focused;
    return () => {
      inFront.current = false;
    };
  }, [focused]);

  // The second half of a double press lands on the ground of the sheet that the first one opens.
  const openedAt = useRef(0);
  useEffect(() => {
    openedAt.current = performance.now();
  }, []);
  const pressGround = () => {
    const isDouble = hasOpenedScreens() && performance.now() - openedAt.current < DOUBLE_PRESS_MS;
    if (!isDouble) dismiss();
  };

  useScreenLayer(focused, dismiss);
  useFocusInside(panel);
  useToastsAboveSheet(panel, detents === null);
  const setName = useSheetLabel(panel);
  const drag = useDrag(panel, {
    onMove: setShift,
    onEnd(distance) {
      setShift(0);
      const height = panel.current?.offsetHeight ?? 0;
      const room = panel.current?.parentElement?.offsetHeight || 1;
      const lowest = detents ? detents[0]! * room : height;
      const left = height - distance;
      if (left < lowest * KEPT_PART) dismiss();
      else if (distance < -space[5]) setDetent((detents?.length ?? 1) - 1);
      else if (detents) setDetent(nearest(detents, left / room));
    },
  });

  const part = detents?.[detent];
  const away = shift === '100%';
  const time = drag.active ? 0 : ms(duration.base);
  return (
    <div
      style={{
        display: 'flex',
        flexDirection: 'column',
        justifyContent: 'flex-end',
        flex: 1,
        minHeight: 0,
        // Unlike "hidden", it keeps the browser from moving the sheet off the bottom to show what has the focus.
        overflow: 'clip',
      }}
    >
      {/* biome-ignore lint/a11y/noStaticElementInteractions: a second way out beside Escape and the grabber */}
      {/* biome-ignore lint/a11y/useKeyWithClickEvents: see above */}
      <div
        onClick={pressGround}
        style={{
          position: 'absolute',
          inset: 0,
          backgroundColor: colors.scrim,
          opacity: away ? 0 : 1,
          transition: `opacity ${ms(duration.base)}ms`,
        }}
      />
      <div
        ref={panel}
        role="dialog"
        aria-describedby={SHEET_WORDS}
        tabIndex={-1}
        onScrollCapture={() => detents && setDetent(detents.length - 1)}
        style={{
          position: 'relative',
          display: 'flex',
          flexDirection: 'column',
          boxSizing: 'border-box',
          height: part && `calc(${part * 100}% - ${part === 1 ? space[6] : 0}px)`,
          maxHeight: `calc(100% - ${space[6]}px)`,
          overflow: 'hidden',
          borderTopLeftRadius: sheetCornerRadius,
          borderTopRightRadius: sheetCornerRadius,
          backgroundColor: String((contentStyle as ViewStyle).backgroundColor),
          transform: `translateY(${typeof shift === 'number' ? `${Math.max(0, shift)}px` : shift})`,
          transition: `transform ${time}ms ${CURVE}, height ${time}ms ${CURVE}`,
        }}
      >
        <button
          type="button"
          aria-label="Dismiss sheet"
          onClick={() => !drag.wasDrag() && dismiss()}
          {...drag.handlers}
          style={{
            flexShrink: 0,
            border: 0,
            padding: `${space[2]}px 0`,
            // The sheet and its round corners would cut off a focus ring around it.
            margin: `0 ${space[6]}px`,
            borderRadius: space[2],
            outlineOffset: -2,
            background: 'none',
            cursor: 'grab',
            touchAction: 'none',
          }}
        >
          <div
            style={{
              width: 36,
              height: 5,
              margin: '0 auto',
              borderRadius: 3,
              backgroundColor: colors.borderStrong,
            }}
          />
        </button>
        <div
          style={{
            display: 'flex',
            flexDirection: 'column',
            flex: detents ? 1 : undefined,
            minHeight: 0,
            overflow: 'auto',
          }}
        >
          <SheetNameContext value={setName}>{children}</SheetNameContext>
        </div>
      </div>
    </div>
  );
}

function nearest(detents: number[], part: number): number {
  const distances = detents.map((detent) => Math.abs(detent - part));
  return distances.indexOf(Math.min(...distances));
}

/** Reports a drag of the grabber, in points downwards. */
function useDrag(
  panel: { current: HTMLElement | null },
  { onMove, onEnd }: { onMove: (distance: number) => void; onEnd: (distance: number) => void },
) {
  const [active, setActive] = useState(false);
  const start = useRef<number | null>(null);
  const moved = useRef(0);
  const finish = () => {
    if (start.current === null) return;
    start.current = null;
    setActive(false);
    onEnd(moved.current);
  };
  return {
    active,
    /** Whether the press that just ended was a drag, not a click. */
    wasDrag: () => Math.abs(moved.current) > space[1],
    handlers: {
      onPointerDown(event: PointerEvent<HTMLElement>) {
        event.currentTarget.setPointerCapture(event.pointerId);
        start.current = event.clientY;
        moved.current = 0;
        setActive(true);
      },
      onPointerMove(event: PointerEvent<HTMLElement>) {
        if (start.current === null || !panel.current) return;
        moved.current = event.clientY - start.current;
        onMove(moved.current);
      },
      onPointerUp: finish,
      onPointerCancel: finish,
    },
  };
}

/** The keyboard goes on inside the sheet, and afterwards where it was. */
function useFocusInside(panel: { current: HTMLElement | null }): void {
  // Asked while drawing: once this sheet stands, the page before it has lost the focus.
  const [before] = useState(() => document.activeElement as HTMLElement | null);
  useEffect(() => {
    if (!panel.current?.contains(document.activeElement)) panel.current?.focus({ preventScroll: true });
    return () => void setTimeout(() => before?.focus?.({ preventScroll: true }), 0);
  }, [panel, before]);
}

/** A sheet is called what its header says, or else its first heading, which may come only with its data. */
function useSheetLabel(panel: { current: HTMLElement | null }): (name: string | null) => void {
  const [name, setName] = useState<string | null>(null);
  useEffect(() => {
    const sheet = panel.current!;
    const label = () => {
      const heading = sheet.querySelector('h1, h2, h3, [role=heading]');
      sheet.setAttribute('aria-label', name ?? (heading?.textContent || 'Sheet'));
    };
    label();
    if (name) return;
    const observer = new MutationObserver(label);
    observer.observe(sheet, { childList: true, subtree: true });
    return () => observer.disconnect();
  }, [panel, name]);
  return setName;
}
