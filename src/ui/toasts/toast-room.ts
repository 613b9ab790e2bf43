import { useIsFocused } from 'expo-router';
import { useEffect, useId, useState, useSyncExternalStore } from 'react';
import type { LayoutChangeEvent } from 'react-native';
import { createSignal } from '@/platform/signal';

/** The heights of what stands at the bottom of the screens in front. */
const bars = new Map<string, number>();
const changed = createSignal();
let tallest = 0;

function setBar(id: string, height: number): void {
  if (height > 0) bars.set(id, height);
  else bars.delete(id);
  tallest = Math.max(0, ...bars.values());
  changed.raise();
}

/** While the screen is in front, toasts and the feedback button leave so much of the bottom free. */
export function useToastRoom(height: number): void {
  const id = useId();
  const inFront = useIsFocused();
  useEffect(() => {
    if (!inFront) return;
    setBar(id, height);
    return () => setBar(id, 0);
  }, [id, inFront, height]);
}

/** For buttons at the bottom edge of a screen: the same for what this handler measures. */
export function useToastsAbove(): (event: LayoutChangeEvent) => void {
  const [height, setHeight] = useState(0);
  useToastRoom(height);
  return ({ nativeEvent }) => setHeight(nativeEvent.layout.height);
}

/** How much of the bottom toasts leave free. */
export const useToastFloor = (): number => useSyncExternalStore(changed.listen, floor, floor);

const floor = () => tallest;
