import { type RefObject, useEffect, useRef, useState } from 'react';
import { Keyboard, Animated as SwipeAnimated, View } from 'react-native';
import { GestureDetector } from 'react-native-gesture-handler';
import Animated, { useSharedValue } from 'react-native-reanimated';
import { RailLabel } from './rail-label';
import { type LabelMeasure, railBadge, railCentres, railOffsets, railStops } from './rail-rules';
import { useSectionBand } from './section-band';
import { type SwipePosition, useArrival, useFollowSwipe } from './swipe-position';
import { useRailPush } from './use-rail-push';

/** What the rail uses of the tab navigator; the navigator's own types say nothing. */
export type TabBarInputs = {
  state: { index: number; routes: { key: string; name: string; params?: object }[] };
  descriptors: Record<string, { options: { title?: string; tabBarLabel?: unknown } }>;
  navigation: {
    emit(event: { type: 'tabPress'; target: string; canPreventDefault: true }): { defaultPrevented: boolean };
    navigate(name: string, params?: object): void;
  };
  position: SwipePosition;
};

type TabRailProps = TabBarInputs & {
  badges: Record<string, number>;
  /** After a swipe the finger has left, and a page is on its way to its place. */
  settling: RefObject<boolean>;
};

/** Smaller moves of a label are noise of the layout. */
const CENTRE_TOLERANCE = 0.5;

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

  // Whatever else opens a page passes those between; and a phone's pager, at rest, has told of its page already.
  // biome-ignore lint/correctness/useExhaustiveDependencies: another page is there
  useEffect(() => {
    settling.current = false;
  }, [index, settling]);

  const [width, setWidth] = useState(0);
  const [centres, measure] = useCentres(keys);
  const offsets = centres?.length === routes.length && width > 0 ? railOffsets(centres, width) : null;

  const push = useRailPush(offsets, index);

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

function shiftOf(position: SwipePosition, offsets: number[]) {
  if (offsets.length === 1) return offsets[0]!;
  return position.interpolate({
    inputRange: railStops(offsets.length),
    outputRange: offsets,
    extrapolate: 'clamp',
  });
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
