import { useIsFocused } from 'expo-router';
import { type ReactNode, useLayoutEffect, useRef } from 'react';
import type { Presentation } from './presentation';
import { SheetFrame } from './sheet-frame';

type ScreenFrameProps = { presentation: Presentation; children: ReactNode };

const isSheet = ({ presentation }: Presentation) => presentation === 'formSheet';

/** Browsers know no sheets: those screens stand in a frame of our own, over the page before them. */
export function ScreenFrame({ presentation, children }: ScreenFrameProps) {
  const focused = useIsFocused();
  const box = useRef<HTMLDivElement>(null);
  // What shows from behind a sheet is there to be seen, not to be reached.
  useLayoutEffect(() => {
    if (box.current) box.current.inert = !focused;
  }, [focused]);
  return (
    <div ref={box} style={{ display: 'flex', flexDirection: 'column', flex: 1, minHeight: 0 }}>
      {isSheet(presentation) ? <SheetFrame presentation={presentation}>{children}</SheetFrame> : children}
    </div>
  );
}

export const onThisPlatform = (presentation: Presentation): Presentation =>
  isSheet(presentation)
    ? { presentation: 'transparentModal', contentStyle: { backgroundColor: 'transparent' } }
    : presentation;
