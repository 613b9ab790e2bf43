import type { ReactNode } from 'react';
import type { Presentation } from './presentation';
import { SheetFrame } from './sheet-frame';

type ScreenFrameProps = { presentation: Presentation; children: ReactNode };

const isSheet = ({ presentation }: Presentation) => presentation === 'formSheet';

/** Browsers know no sheets: those screens stand in a frame of our own, over the page before them. */
export function ScreenFrame({ presentation, children }: ScreenFrameProps) {
  return isSheet(presentation) ? <SheetFrame presentation={presentation}>{children}</SheetFrame> : children;
}

export const onThisPlatform = (presentation: Presentation): Presentation =>
  isSheet(presentation)
    ? { presentation: 'transparentModal', contentStyle: { backgroundColor: 'transparent' } }
    : presentation;
