/*
 * On the web, a div whose `inert` attribute takes everything below it out of clicks, focus and the
 * accessibility tree while held.
 */
import type { ComponentProps } from 'react';
import type * as phone from './held';

/**
 * The props are read off the phone component through a type-only import, so both signatures stay
 * in step and no native code enters the web bundle.
 */
export function Held({ held, children }: ComponentProps<typeof phone.Held>) {
  // A div is no flex column by itself as a native View is, so the style says so. `minHeight: 0`
  // lets it become smaller than its content; without it a long child would stretch the div instead
  // of scrolling within it.
  return (
    <div inert={held} style={{ display: 'flex', flexDirection: 'column', flex: 1, minHeight: 0 }}>
      {children}
    </div>
  );
}
