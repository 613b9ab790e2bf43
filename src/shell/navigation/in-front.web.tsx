import { useIsFocused } from 'expo-router';
import { type ReactNode, type Ref, useContext, useLayoutEffect, useRef } from 'react';
import { noteNewFront } from '@/platform/layers';
import { usePageFocus } from '@/platform/page-focus';
import { InFrontContext } from '@/ui/base/in-front';

/**
 * Around a screen: while another is in front, the keyboard and screen readers don't reach it, though it may show. It is
 * the page's main part, unless it only `holds` screens that are. Without a `name` it is called by its first heading.
 */
export function InFront({
  holds = false,
  name,
  children,
}: {
  holds?: boolean;
  name?: string;
  children: ReactNode;
}) {
  const Part = holds ? 'div' : 'main';
  const focused = useIsFocused();
  const around = useContext(InFrontContext);
  const box = useRef<HTMLElement>(null);
  useLayoutEffect(() => {
    if (box.current) box.current.inert = !focused;
    noteNewFront();
  }, [focused]);
  usePageFocus(box, focused, name);
  return (
    <Part
      ref={box as Ref<HTMLDivElement>}
      data-screen=""
      aria-label={name}
      style={{ display: 'flex', flexDirection: 'column', flex: 1, minHeight: 0 }}
    >
      <InFrontContext value={focused && around}>{children}</InFrontContext>
    </Part>
  );
}
