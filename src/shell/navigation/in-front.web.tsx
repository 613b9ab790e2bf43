import { useIsFocused } from 'expo-router';
import { type ReactNode, useLayoutEffect, useRef } from 'react';
import { noteNewFront } from '@/platform/layers';

/** Around a screen: while another is in front, the keyboard and screen readers don't reach it, though it may show. */
export function InFront({ children }: { children: ReactNode }) {
  const focused = useIsFocused();
  const box = useRef<HTMLDivElement>(null);
  useLayoutEffect(() => {
    if (box.current) box.current.inert = !focused;
    noteNewFront();
  }, [focused]);
  return (
    <div ref={box} data-screen="" style={{ display: 'flex', flexDirection: 'column', flex: 1, minHeight: 0 }}>
      {children}
    </div>
  );
}
