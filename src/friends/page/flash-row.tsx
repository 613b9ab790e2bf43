import { type ReactNode, useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { colors, duration, easing } from '@/ui';
import { reduceMotion } from '@/ui/base/motion';

type FlashRowProps = {
  flash: boolean;
  /** The flash has been used up. */
  onStart: () => void;
  children: ReactNode;
};

/** Washes a line once that another screen has just written. */
export function FlashRow({ flash, onStart, children }: FlashRowProps) {
  const [washing, setWashing] = useState(false);
  const starts = flash && !washing && !reduceMotion();
  useEffect(() => {
    if (!starts) return;
    setWashing(true);
    onStart();
  }, [starts, onStart]);
  return (
    <View>
      {washing && <FlashWash onEnd={() => setWashing(false)} />}
      {children}
    </View>
  );
}

function FlashWash({ onEnd }: { onEnd: () => void }) {
  const opacity = useSharedValue(1);
  // biome-ignore lint/correctness/useExhaustiveDependencies: it runs once
  useEffect(() => {
    opacity.value = withTiming(0, { duration: duration.slow, easing }, (done) => {
      if (done) scheduleOnRN(onEnd);
    });
  }, []);
  const look = useAnimatedStyle(() => ({ opacity: opacity.value }));
  return (
    <Animated.View
      style={[StyleSheet.absoluteFill, { backgroundColor: colors.accentWash, pointerEvents: 'none' }, look]}
    />
  );
}
