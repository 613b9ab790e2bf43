import { type RefObject, useEffect, useState } from 'react';
import { useWindowDimensions } from 'react-native';
import { control, PAGE_PAD, space } from '@/ui';
import { useToastRoom } from '@/ui/toasts';

/** What a toast and the feedback button need above a sheet. */
const ROOM = 160;
/** Where a sheet leaves no room above it, they stand above the button at its foot. */
const FOOT = control.button + PAGE_PAD + space[6];

/** For browsers: a sheet as high as its content has its buttons anywhere, so toasts and the feedback button stand above it. */
export function useToastsAboveSheet(panel: RefObject<HTMLElement | null>, fitted: boolean): void {
  const { height: window } = useWindowDimensions();
  const [height, setHeight] = useState(0);
  useEffect(() => {
    const sheet = panel.current;
    if (!sheet || !fitted) return;
    const observer = new ResizeObserver(() => setHeight(sheet.offsetHeight));
    observer.observe(sheet);
    return () => observer.disconnect();
  }, [panel, fitted]);
  useToastRoom(height < window - ROOM ? height : FOOT);
}
