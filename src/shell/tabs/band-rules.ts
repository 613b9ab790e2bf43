import { Extrapolation, interpolate, interpolateColor } from 'react-native-reanimated';
import { colors } from '@/ui';
import { blendRich } from '@/ui/base/palette';

/** Ramp colours for each pair of neighbouring tabs. */
const BAND_RAMP_STEPS = 8;
const LIGHT_FROM = 0.3;

export const bandFillOf = (routeName: string): string => colors.sectionBand[routeName] ?? colors.bg;

/** 1 for dark text on a light fill, 0 for light text on a dark one. */
export function bandInkOf(fill: string): 0 | 1 {
  if (!/^#[0-9a-f]{6}$/i.test(fill)) return 1;
  const [red, green, blue] = [1, 3, 5].map((at) => {
    const channel = Number.parseInt(fill.slice(at, at + 2), 16) / 255;
    return channel <= 0.03928 ? channel / 12.92 : ((channel + 0.055) / 1.055) ** 2.4;
  }) as [number, number, number];
  return 0.2126 * red + 0.7152 * green + 0.0722 * blue > LIGHT_FROM ? 1 : 0;
}

/** The colours on the way from tab to tab; mixing them well is too slow for every frame. */
export function bandRamp(fills: readonly string[]): string[] {
  const ramp = fills
    .slice(0, -1)
    .flatMap((fill, i) =>
      Array.from({ length: BAND_RAMP_STEPS }, (_, step) =>
        blendRich(fill, fills[i + 1]!, step / BAND_RAMP_STEPS),
      ),
    );
  return [...ramp, ...fills.slice(-1)];
}

/** The band's colour at a swipe position in pages. */
export function bandFillAt(position: number, ramp: readonly string[]): string {
  'worklet';
  const last = ramp.length - 1;
  if (last < 1) return ramp[0] ?? colors.bg;
  const at = Math.min(Math.max(position * BAND_RAMP_STEPS, 0), last);
  const from = Math.min(Math.floor(at), last - 1);
  return interpolateColor(at - from, [0, 1], [ramp[from]!, ramp[from + 1]!]);
}

export function bandInkAt(position: number, stops: readonly number[], inks: readonly number[]): number {
  'worklet';
  if (inks.length < 2) return inks[0] ?? 1;
  return interpolate(position, stops, inks, Extrapolation.CLAMP);
}
