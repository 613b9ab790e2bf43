import { type CSSProperties, type ReactNode, useLayoutEffect, useRef, useState } from 'react';
import { duration } from '@/ui';
import { reduceMotion } from '@/ui/base/motion';
import { ROW_MIN } from './look';

const TIMING: KeyframeAnimationOptions = {
  duration: duration.base,
  easing: 'cubic-bezier(0.2, 0.8, 0.2, 1)',
};

/**
 * A row that fades in, and glides to its new place when others come and go. The animation library would take
 * seconds for this in a browser once a list is long; here only the rows in sight move.
 */
export function MovingRow({ children }: { children: ReactNode }) {
  const row = useRef<HTMLDivElement>(null);
  const place = useRef<number | null>(null);
  const [still] = useState(reduceMotion);
  useLayoutEffect(() => {
    const element = row.current;
    if (still || !element) return;
    const before = place.current;
    place.current = element.offsetTop;
    if (before === place.current || !inSight(element)) return;
    element.animate(
      before === null
        ? { opacity: [0, 1] }
        : { transform: [`translateY(${before - place.current}px)`, 'none'] },
      TIMING,
    );
  });
  return (
    <div ref={row} style={unseen}>
      {children}
    </div>
  );
}

/** Rows out of sight are neither laid out nor painted. */
const unseen: CSSProperties = { contentVisibility: 'auto', containIntrinsicHeight: `auto ${ROW_MIN + 1}px` };

function inSight(element: HTMLElement): boolean {
  const { top, bottom } = element.getBoundingClientRect();
  return bottom > 0 && top < window.innerHeight;
}
