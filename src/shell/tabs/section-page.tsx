import { useTabAnimation } from 'expo-router/js-top-tabs';
import type { ComponentProps, ReactNode } from 'react';
import { type StyleProp, Animated as SwipeAnimated, View, type ViewStyle } from 'react-native';
import Animated, {
  Extrapolation,
  interpolate,
  type SharedValue,
  useAnimatedStyle,
} from 'react-native-reanimated';
import { colors, HEADER_ROW, isAndroid, radius, space, TightText } from '@/ui';
import { bandFillAt, bandFillOf } from './band-rules';
import { useSectionBand } from './section-band';

export const RAIL_HEIGHT = HEADER_ROW;
/** The height of what a tab's page shows on the band. */
export const TOP_ZONE_HEIGHT = 210;
/** How far a sheet's colour runs on below its content, for a pull past the end, which browsers don't have. */
export const SHEET_BLEED = isAndroid ? 600 : 0;
export const RAIL_BOTTOM_INSET = 40;
const SHEET_GUTTER = space[3];
const MAP_SUNK_BY = 0.3;
const GROUND_TOP = TOP_ZONE_HEIGHT + space[8];

type SectionPageProps = { routeName: string; style?: StyleProp<ViewStyle>; children?: ReactNode };

/** A tab's page. During a swipe a strip of band opens between it and its neighbour. */
export function SectionPage({ routeName, style, children }: SectionPageProps) {
  const index = useSectionBand()?.names.indexOf(routeName) ?? -1;
  const { position } = useTabAnimation();
  const translateX =
    index < 0
      ? 0
      : position.interpolate({
          inputRange: [index - 1, index, index + 1],
          outputRange: [SHEET_GUTTER, 0, -SHEET_GUTTER],
        });
  return (
    <SwipeAnimated.View style={[{ flex: 1 }, style, { transform: [{ translateX }] }]}>
      {children}
    </SwipeAnimated.View>
  );
}

type TopZoneProps = {
  style?: ComponentProps<typeof Animated.View>['style'];
  pointerEvents?: ViewStyle['pointerEvents'];
  children?: ReactNode;
};

/** The part of a tab's page that stands on the band. */
export function TopZone({ style, pointerEvents, children }: TopZoneProps) {
  return (
    <Animated.View style={[{ height: TOP_ZONE_HEIGHT, justifyContent: 'center', pointerEvents }, style]}>
      <TightText>{children}</TightText>
    </Animated.View>
  );
}

type SectionSheetProps = { color?: string; style?: StyleProp<ViewStyle>; children?: ReactNode };

/** The part below, with its rounded top. */
export function SectionSheet({ color = colors.bg, style, children }: SectionSheetProps) {
  return (
    <View
      style={[
        {
          flexGrow: 1,
          backgroundColor: color,
          borderTopLeftRadius: radius.lg,
          borderTopRightRadius: radius.lg,
          paddingBottom: RAIL_BOTTOM_INSET + SHEET_BLEED,
          marginBottom: -SHEET_BLEED,
        },
        style,
      ]}
    >
      {children}
    </View>
  );
}

type SheetGroundProps = { scrollY: SharedValue<number>; color?: string };

/** The ground under a page's sheet: it rises with the scroll until it fills the page. */
export function SheetGround({ scrollY, color = colors.sunk }: SheetGroundProps) {
  const rise = useAnimatedStyle(() => ({
    transform: [{ translateY: -Math.min(scrollY.value, GROUND_TOP) }],
  }));
  return (
    <Animated.View
      style={[
        {
          position: 'absolute',
          left: 0,
          right: 0,
          top: GROUND_TOP,
          bottom: -GROUND_TOP,
          backgroundColor: color,
          pointerEvents: 'none',
        },
        rise,
      ]}
    />
  );
}

/** The look of a veil over a tab's map: it closes as the page scrolls through `reveal`, and when the user swipes away. */
export function useMapVeil(routeName: string, scrollY: SharedValue<number>, reveal: number) {
  const band = useSectionBand();
  const index = band?.names.indexOf(routeName) ?? -1;
  const position = band?.position;
  const ramp = band?.ramp;
  const ownFill = bandFillOf(routeName);
  return useAnimatedStyle(() => {
    const scrolled = interpolate(scrollY.value, [0, reveal], [0, 1], Extrapolation.CLAMP);
    if (!position || !ramp || index < 0) return { backgroundColor: ownFill, opacity: scrolled };
    const near = 1 - Math.min(Math.abs(position.value - index) / MAP_SUNK_BY, 1);
    return {
      backgroundColor: bandFillAt(position.value, ramp),
      opacity: 1 - (1 - scrolled) * near ** 3,
    };
  });
}

/** Where a page will stand. */
export function SectionPlaceholder() {
  return (
    <View style={{ flex: 1 }}>
      <View style={{ height: TOP_ZONE_HEIGHT }} />
      <SectionSheet />
    </View>
  );
}
