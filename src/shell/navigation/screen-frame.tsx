import type { ReactNode } from 'react';
import type { Presentation } from './presentation';

type ScreenFrameProps = { presentation: Presentation; children: ReactNode };

/** The phone draws its own sheets. */
export function ScreenFrame({ children }: ScreenFrameProps) {
  return children;
}

export const onThisPlatform = (presentation: Presentation): Presentation => presentation;
