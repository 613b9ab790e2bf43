/*
 * While held, `inert` keeps focus, clicks and screen readers away from the children, which stay
 * mounted.
 */
import type { ComponentProps } from 'react';
import type * as phone from './held';

export function Held({ held, inScroll = false, children }: ComponentProps<typeof phone.Held>) {
  return (
    <div
      inert={held}
      style={{ display: 'flex', flexDirection: 'column', ...(!inScroll && { flex: 1, minHeight: 0 }) }}
    >
      {children}
    </div>
  );
}
