import { type ReactNode, useLayoutEffect, useRef, useState } from 'react';
import type { View } from 'react-native';
import Animated, { FadeInDown, FadeOut } from 'react-native-reanimated';
import { giveFocusBack } from '@/platform/page-focus';
import { reduceMotion } from '../base/motion';
import { duration, easing, isAndroid } from '../base/tokens';

/**
 * Brings a toast in and out. It stays while one toast takes the place of another: fading out under the new one, the
 * old one's button could still be pressed.
 */
export function ToastMotion({ children }: { children: ReactNode }) {
  const [still] = useState(reduceMotion);
  const box = useRef<View>(null);
  useLayoutEffect(() => {
    if (isAndroid) return;
    const element = box.current as unknown as HTMLElement;
    const leave = giveFocusBack(element);
    return () => {
      leave();
      // It is a copy that fades out, which would be read out like a new toast, and keep the focus until it has gone.
      element.inert = true;
    };
  }, []);
  return (
    <Animated.View ref={box} entering={still ? undefined : enter} exiting={still ? undefined : leave}>
      {children}
    </Animated.View>
  );
}

const enter = FadeInDown.duration(duration.fast).easing(easing);
const leave = FadeOut.duration(duration.fast);
