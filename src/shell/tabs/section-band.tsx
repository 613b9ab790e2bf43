import { createContext, type ReactNode, useContext, useMemo } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import Animated, {
  interpolateColor,
  type SharedValue,
  useAnimatedStyle,
  useSharedValue,
} from 'react-native-reanimated';
import { colors } from '@/ui';
import { bandFillAt, bandFillOf, bandInkAt, bandInkOf, bandRamp } from './band-rules';
import { railStops } from './rail-rules';

/** The coloured ground behind the tabs, and where the user's swipe stands on it. */
type SectionBand = {
  /** In pages, fractional during a swipe. */
  position: SharedValue<number>;
  /** How far a page's open menu dims the labels above it. */
  veil: SharedValue<number>;
  names: readonly string[];
  stops: number[];
  fills: string[];
  inks: number[];
  ramp: string[];
};

const BandContext = createContext<SectionBand | null>(null);
export const SectionBandProvider = BandContext;
export const useSectionBand = () => useContext(BandContext);

export function useSectionBandSource(names: readonly string[], initialIndex: number): SectionBand {
  const position = useSharedValue(initialIndex);
  const veil = useSharedValue(0);
  const key = names.join();
  return useMemo(() => {
    const list = key ? key.split(',') : [];
    const fills = list.map(bandFillOf);
    return {
      position,
      veil,
      names: list,
      stops: railStops(list.length),
      fills,
      inks: fills.map(bandInkOf),
      ramp: bandRamp(fills),
    };
  }, [key, position, veil]);
}

function useBandFill() {
  const band = useSectionBand();
  const position = band?.position;
  const ramp = band?.ramp;
  return useAnimatedStyle(() => ({
    backgroundColor: position && ramp ? bandFillAt(position.value, ramp) : colors.bg,
  }));
}

export function BandSurface({ style, children }: { style: StyleProp<ViewStyle>; children: ReactNode }) {
  const fill = useBandFill();
  return <Animated.View style={[style, fill]}>{children}</Animated.View>;
}

/** The colour of text that stands on the band and stays while the band moves. */
export function useOnBandText(muted = false) {
  const band = useSectionBand();
  const position = band?.position;
  const { stops = [], inks = [] } = band ?? {};
  const light = muted ? colors.onInkMuted : colors.onInk;
  const dark = muted ? colors.textMuted : colors.text;
  return useAnimatedStyle(() => ({
    color: interpolateColor(position ? bandInkAt(position.value, stops, inks) : 1, [0, 1], [light, dark]),
  }));
}

/** The colours of content on one tab's own band. */
export function onBandOf(routeName: string): { text: string; muted: string; deep: boolean } {
  return bandInkOf(bandFillOf(routeName)) === 0
    ? { text: colors.onInk, muted: colors.onInkMuted, deep: true }
    : { text: colors.text, muted: colors.textMuted, deep: false };
}
