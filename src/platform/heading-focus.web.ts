import { type Ref, useEffect, useRef } from 'react';
import type { Text } from 'react-native';
import type * as phone from './heading-focus';
import { focusOnText, isFocusFree } from './page-focus';

/** The step before fades out for a moment, with the pressed button and the focus still on it. */
const STEP_LEAVES_MS = 1500;

/** The button that led here goes with the step before: the heading takes the focus then, and so is read out. */
export const useHeadingFocus: typeof phone.useHeadingFocus = () => {
  const heading = useRef<HTMLElement>(null);
  useEffect(() => {
    const pressed = document.activeElement;
    const start = performance.now();
    let frame = requestAnimationFrame(function look() {
      const element = heading.current;
      const isFree = isFocusFree();
      if (!element || (!isFree && document.activeElement !== pressed)) return;
      // While it fades in it is hidden at first, and what is hidden takes no focus.
      if (isFree && getComputedStyle(element).visibility !== 'hidden') focusOnText(element);
      else if (performance.now() - start < STEP_LEAVES_MS) frame = requestAnimationFrame(look);
    });
    return () => cancelAnimationFrame(frame);
  }, []);
  return heading as unknown as Ref<Text>;
};
