import { type ComponentProps, useRef } from 'react';
import { usePageFocus } from '@/platform/page-focus';
import type * as phone from './page-contents';

/** Further than this a press has become a swipe. */
const TAP_SLOP = 12;

export function PageContents({ active, children }: ComponentProps<typeof phone.PageContents>) {
  const pressedAt = useRef(0);
  const page = useRef<HTMLElement>(null);
  usePageFocus(page, active);
  return (
    <section
      ref={page}
      inert={!active}
      aria-hidden={!active}
      onPointerDownCapture={({ clientX }) => {
        pressedAt.current = clientX;
      }}
      onClickCapture={(event) => {
        // A button moves along under a swipe that began on it, and browsers would still press it. Keys count no clicks.
        if (event.detail > 0 && Math.abs(event.clientX - pressedAt.current) > TAP_SLOP)
          event.stopPropagation();
      }}
      style={{ display: 'flex', flexDirection: 'column', flex: 1, minHeight: 0 }}
    >
      {children}
    </section>
  );
}
