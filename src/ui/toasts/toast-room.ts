import { useIsFocused } from 'expo-router';
import { useEffect, useId, useState, useSyncExternalStore } from 'react';
import type { LayoutChangeEvent } from 'react-native';
import { createSignal } from '@/platform/signal';
import { isAndroid } from '../base/tokens';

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

/** What a toast of three lines takes, with the room around it. */
const TOAST_REACH = 116;

/** In a browser: how much of the bottom the field that one writes in takes, if a toast above `floor` would cover it. */
export function roomForField(floor: number): number {
  const field = isAndroid ? null : document.activeElement;
  if (!field?.matches('input, textarea')) return 0;
  const { top, bottom } = field.getBoundingClientRect();
  const isInReach = innerHeight - bottom < floor + TOAST_REACH && top > TOAST_REACH;
  return isInReach ? innerHeight - top : 0;
}
