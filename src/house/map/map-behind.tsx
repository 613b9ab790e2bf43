import { type ReactNode, useState } from 'react';
import { StyleSheet } from 'react-native';
import Animated, { type SharedValue, useAnimatedStyle } from 'react-native-reanimated';
import { useMapVeil } from '@/shell/tabs/section-page';

/** How much of the page's scroll the map follows. */
export const PARALLAX = 0.2;
const HEIGHT = 520;

type MapBehindProps = {
  routeName: string;
  scrollY: SharedValue<number>;
  /** The scroll distance over which the map is veiled. */
  reveal: number;
  children: (size: { width: number; height: number }) => ReactNode;
};

/** Lays a map behind the head of a tab's page. */
export function MapBehind({ routeName, scrollY, reveal, children }: MapBehindProps) {
  const [width, setWidth] = useState(0);
  const veil = useMapVeil(routeName, scrollY, reveal);
  const drift = useAnimatedStyle(() => ({ transform: [{ translateY: -scrollY.value * PARALLAX }] }));
  return (
    <Animated.View
      onLayout={({ nativeEvent: { layout } }) =>
        setWidth((known) => (Math.abs(layout.width - known) > 1 ? layout.width : known))
      }
      style={[styles.layer, drift]}
    >
      {width > 0 && children({ width, height: HEIGHT })}
      <Animated.View style={[StyleSheet.absoluteFill, veil]} />
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  layer: { position: 'absolute', top: 0, left: 0, right: 0, height: HEIGHT, pointerEvents: 'none' },
});
