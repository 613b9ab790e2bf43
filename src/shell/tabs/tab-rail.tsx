import { type RefObject, useEffect, useRef, useState } from 'react';
import {
  Keyboard,
  type LayoutChangeEvent,
  Animated as SwipeAnimated,
  View,
  type ViewProps,
} from 'react-native';
import { Gesture, GestureDetector } from 'react-native-gesture-handler';
import Animated, {
  Extrapolation,
  interpolate,
  type SharedValue,
  useAnimatedReaction,
  useAnimatedStyle,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { captionMedium, colors, MAX_FONT_SCALE, MAX_FONT_SCALE_TIGHT, radius, space, Text } from '@/ui';
import { motion, ms } from '@/ui/base/motion';
import { Press } from '@/ui/controls/press';
import { HoviIcon } from '@/ui/icons/hovi-icon';
import { type LabelMeasure, pushedTo, railBadge, railCentres, railOffsets, railStops } from './rail-rules';
import { useOnBandText, useSectionBand } from './section-band';

/** What the rail uses of the tab navigator; the navigator's own types say nothing. */
export type TabBarInputs = {
  state: { index: number; routes: { key: string; name: string; params?: object }[] };
  descriptors: Record<string, { options: { title?: string; tabBarLabel?: unknown } }>;
  navigation: {
    emit(event: { type: 'tabPress'; target: string; canPreventDefault: true }): { defaultPrevented: boolean };
    navigate(name: string, params?: object): void;
  };
  /** The swipe position in pages. */
  position: SwipeAnimated.AnimatedInterpolation<number>;
};

type TabRailProps = TabBarInputs & {
  badges: Record<string, number>;
  /** After a swipe the finger has left, and a page is on its way to its place. */
  settling: RefObject<boolean>;
};

const BRAND_MARK = 24;
const INACTIVE = 0.38;
/** In pages: so close to its place a swiped page can be pressed; the rest of the way takes its spring a while. */
const ARRIVED = 0.05;
/** Smaller moves of a label are noise of the layout. */
const CENTRE_TOLERANCE = 0.5;
const TITLE_SCALE = Math.min(MAX_FONT_SCALE, BRAND_MARK / captionMedium.lineHeight);

/**
 * The tabs' labels. The row slides so that the label of the page in view stands in the middle; labels that then lie
 * outside a narrow window are reached by pushing the row aside.
 */
export function HoviTopRail({ state, descriptors, navigation, position, badges, settling }: TabRailProps) {
  const { routes, index } = state;
  const ownPosition = useSharedValue(index);
  const bandPosition = useSectionBand()?.position ?? ownPosition;
  const keys = routes.map(({ key }) => key);
  useFollowSwipe(position, bandPosition, index, keys.join());

  useArrival(bandPosition, (at) => {
    if (!settling.current || at === index) return;
    settling.current = false;
    const route = routes[at];
    if (route) navigation.navigate(route.name, route.params);
  });

  const [width, setWidth] = useState(0);
  const [centres, measure] = useCentres(keys);
  const offsets = centres?.length === routes.length && width > 0 ? railOffsets(centres, width) : null;

  const push = usePush(offsets, index);

  const press = (route: TabBarInputs['state']['routes'][number], at: number) => {
    if (push.pushing.current) return;
    push.release();
    const event = navigation.emit({ type: 'tabPress', target: route.key, canPreventDefault: true });
    if (at === index || event.defaultPrevented) return;
    Keyboard.dismiss();
    navigation.navigate(route.name, route.params);
  };

  return (
    <GestureDetector gesture={push.drag} touchAction="pan-y">
      <View
        accessibilityRole="tablist"
        {...push.inBrowser}
        onLayout={(event) => setWidth(event.nativeEvent.layout.width)}
        style={{ flex: 1, justifyContent: 'center', overflow: 'hidden' }}
      >
        <Animated.View style={[{ alignSelf: 'flex-start' }, push.style]}>
          <SwipeAnimated.View
            // A browser reports no label that only moves when others come or go: they are all measured anew.
            key={keys.join()}
            style={{
              flexDirection: 'row',
              opacity: offsets ? 1 : 0,
              transform: [{ translateX: offsets ? shiftOf(position, offsets) : 0 }],
            }}
          >
            {routes.map((route, at) => {
              const { title, tabBarLabel } = descriptors[route.key]?.options ?? {};
              return (
                <RailLabel
                  key={route.key}
                  title={typeof tabBarLabel === 'string' ? tabBarLabel : (title ?? route.name)}
                  brand={route.name === 'hovi'}
                  badge={railBadge(badges[route.name] ?? 0)}
                  selected={at === index}
                  index={at}
                  count={routes.length}
                  position={bandPosition}
                  onPress={() => press(route, at)}
                  onFocus={() => push.show(at)}
                  onBlur={push.release}
                  onMeasure={(part) => measure(route.key, part)}
                />
              );
            })}
          </SwipeAnimated.View>
        </Animated.View>
      </View>
    </GestureDetector>
  );
}

/** How far the row is pushed aside: by a finger or mouse, a wheel, or the focus. It returns with the next page. */
function usePush(offsets: number[] | null, index: number) {
  const aside = useSharedValue(0);
  const style = useAnimatedStyle(() => ({ transform: [{ translateX: aside.value }] }));
  /** A finger or mouse is down: the label below it must stay there. */
  const touched = useRef(false);
  /** The press has become a drag, and chooses no tab. */
  const pushing = useRef(false);
  const start = useRef(0);

  const slideTo = (distance: number) => {
    aside.value = withTiming(distance, motion.timing(ms(motion.fast)));
  };
  const pushTo = (distance: number) => {
    if (offsets) aside.value = pushedTo(distance, offsets, index);
  };

  // biome-ignore lint/correctness/useExhaustiveDependencies: another page has come
  useEffect(() => {
    aside.value = withTiming(0, motion.timing(ms(motion.base)));
  }, [index, aside]);

  const drag = Gesture.Pan()
    .runOnJS(true)
    .activeOffsetX([-8, 8])
    .onBegin(() => {
      touched.current = true;
    })
    .onStart(() => {
      pushing.current = true;
      start.current = aside.value;
    })
    .onUpdate(({ translationX }) => pushTo(start.current + translationX))
    .onFinalize(() => {
      touched.current = false;
      // A browser's click comes right after.
      setTimeout(() => {
        pushing.current = false;
      }, 0);
    });
  const onWheel = ({ deltaX, deltaY }: WheelEvent) => pushTo(aside.value - (deltaX || deltaY));
  /** Browsers scroll even what is hidden to show a label, and would leave the row crooked. */
  const onScroll = ({ currentTarget: rail }: { currentTarget: { scrollLeft: number } }) => {
    const distance = rail.scrollLeft;
    if (distance === 0) return;
    rail.scrollLeft = 0;
    pushTo(aside.value - distance);
  };

  return {
    style,
    drag,
    pushing,
    /** Only a browser tells of these. */
    inBrowser: { onWheel, onScroll } as ViewProps,
    show(at: number) {
      if (offsets && !touched.current) slideTo(offsets[at]! - offsets[index]!);
    },
    release: () => slideTo(0),
  };
}

function shiftOf(position: TabBarInputs['position'], offsets: number[]) {
  if (offsets.length === 1) return offsets[0]!;
  return position.interpolate({
    inputRange: railStops(offsets.length),
    outputRange: offsets,
    extrapolate: 'clamp',
  });
}

/** Copies the navigator's swipe position to the band's, on which colours and opacities hang. */
function useFollowSwipe(
  position: TabBarInputs['position'],
  bandPosition: SharedValue<number>,
  index: number,
  routeKeys: string,
): void {
  const current = useRef(index);
  useEffect(() => {
    current.current = index;
  });

  // biome-ignore lint/correctness/useExhaustiveDependencies: a house gained or lost moves the pages
  useEffect(() => {
    bandPosition.value = current.current;
  }, [bandPosition, routeKeys]);

  useEffect(() => {
    bandPosition.value = current.current;
    const follow = (node: object, onValue: (value: number) => void) => {
      const source = node as SwipeAnimated.Value;
      const id = source.addListener(({ value }) => onValue(value));
      return () => source.removeListener(id);
    };
    const stops = [
      follow(position, (value) => {
        bandPosition.value = value;
      }),
    ];
    // The phone's pager gives the sum of page and offset, and only those two tell of their changes.
    const { _a: page, _b: offset } = position as unknown as { _a?: object; _b?: object };
    if (page && offset && 'addListener' in page && 'addListener' in offset) {
      const latest = { page: current.current, offset: 0 };
      const add = () => {
        bandPosition.value = latest.page + latest.offset;
      };
      stops.push(
        follow(page, (value) => {
          latest.page = value;
          add();
        }),
        follow(offset, (value) => {
          latest.offset = value;
          add();
        }),
      );
    }
    return () => {
      for (const stop of stops) stop();
    };
  }, [position, bandPosition]);
}

/** A browser's pager tells of a new page only once its spring has come to rest, long after the eye sees it stand. */
function useArrival(position: SharedValue<number>, onPage: (index: number) => void): void {
  useAnimatedReaction(
    () => {
      const page = Math.round(position.value);
      return Math.abs(position.value - page) < ARRIVED ? page : null;
    },
    (page, before) => {
      if (page !== null && page !== before) scheduleOnRN(onPage, page);
    },
  );
}

/** The labels' centres in the row, once all are measured. */
function useCentres(keys: string[]) {
  const [centres, setCentres] = useState<number[] | null>(null);
  const measures = useRef(new Map<string, Partial<LabelMeasure>>());
  const measure = (key: string, part: Partial<LabelMeasure>) => {
    measures.current.set(key, { ...measures.current.get(key), ...part });
    const all = keys.map((each) => measures.current.get(each));
    if (!all.every(isMeasured)) return;
    const next = railCentres(all);
    setCentres((held) =>
      held?.length === next.length &&
      held.every((centre, i) => Math.abs(centre - next[i]!) < CENTRE_TOLERANCE)
        ? held
        : next,
    );
  };
  return [centres, measure] as const;
}

const isMeasured = (measure: Partial<LabelMeasure> | undefined): measure is LabelMeasure =>
  measure?.x !== undefined && measure.glyphX !== undefined && measure.glyphWidth !== undefined;

type RailLabelProps = {
  title: string;
  /** The brand's mark stands in for the title. */
  brand: boolean;
  badge: string | null;
  selected: boolean;
  index: number;
  count: number;
  position: SharedValue<number>;
  onPress: () => void;
  onFocus: () => void;
  onBlur: () => void;
  onMeasure: (part: Partial<LabelMeasure>) => void;
};

function RailLabel({
  title,
  brand,
  badge,
  selected,
  index,
  count,
  position,
  onPress,
  onFocus,
  onBlur,
  onMeasure,
}: RailLabelProps) {
  const ink = useOnBandText();
  const fade = useAnimatedStyle(() => ({
    opacity:
      count < 2
        ? 1
        : interpolate(
            position.value,
            [index - 1, index, index + 1],
            [INACTIVE, 1, INACTIVE],
            Extrapolation.CLAMP,
          ),
  }));
  const measureGlyph = ({ nativeEvent: { layout } }: LayoutChangeEvent) =>
    onMeasure({ glyphX: layout.x, glyphWidth: layout.width });

  return (
    <Press
      role="tab"
      label={badge ? `${title}, ${badge} unread` : title}
      selected={selected}
      reach={8}
      onPress={onPress}
      onFocus={onFocus}
      onBlur={onBlur}
      onLayout={({ nativeEvent: { layout } }) => onMeasure({ x: layout.x })}
      style={{
        flexDirection: 'row',
        alignItems: 'center',
        flexShrink: 0,
        paddingHorizontal: space[3],
        paddingVertical: 7,
      }}
    >
      <Animated.View onLayout={measureGlyph} style={fade}>
        {brand ? (
          <View
            style={{
              width: BRAND_MARK,
              height: BRAND_MARK,
              borderRadius: radius.full,
              backgroundColor: colors.accent,
              alignItems: 'center',
              justifyContent: 'center',
            }}
          >
            <HoviIcon name="hovi-brand" size={15} color={colors.onAccent} active />
          </View>
        ) : (
          <Animated.Text maxFontSizeMultiplier={TITLE_SCALE} style={[captionMedium, ink]}>
            {title}
          </Animated.Text>
        )}
      </Animated.View>
      {badge && <Badge text={badge} />}
    </Press>
  );
}

function Badge({ text }: { text: string }) {
  return (
    <View
      style={{
        minWidth: 16,
        height: 16,
        marginLeft: 3,
        paddingHorizontal: 4,
        borderRadius: radius.full,
        backgroundColor: colors.accent,
        alignItems: 'center',
        justifyContent: 'center',
        transform: [{ translateY: -8 }],
      }}
    >
      <Text variant="micro" color={colors.onAccent} maxFontSizeMultiplier={MAX_FONT_SCALE_TIGHT}>
        {text}
      </Text>
    </View>
  );
}
