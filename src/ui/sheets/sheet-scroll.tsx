import {
  createContext,
  type ReactNode,
  type Ref,
  useCallback,
  useContext,
  useEffect,
  useLayoutEffect,
  useMemo,
  useState,
} from 'react';
import { Keyboard, type ScrollView, type StyleProp, View, type ViewStyle } from 'react-native';
import {
  KeyboardAwareScrollView,
  type KeyboardAwareScrollViewProps,
  type KeyboardAwareScrollViewRef,
  useReanimatedKeyboardAnimation,
} from 'react-native-keyboard-controller';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { colors, duration, isAndroid, PAGE_PAD, space } from '../base/tokens';
import { useToastsAbove } from '../toasts/toast-room';
import { useSheetRoom } from './use-sheet-room';

/** How much of the sheet around a screen lies below the edge of the display: phones lay a half-high sheet out whole. */
export const SheetPartBelow = createContext(0);

type SheetScrollProps = Omit<KeyboardAwareScrollViewProps, 'style'> & {
  ref?: Ref<ScrollView>;
  /** The frame's: it fills what there is, unless told otherwise. */
  style?: StyleProp<ViewStyle>;
  /** The part of the frame in which the content scrolls. */
  bodyRef?: Ref<View>;
};

type Around = { head: ReactNode; foot: ReactNode };
type Put = (place: keyof Around, content: ReactNode) => void;
const AroundContext = createContext<{ [place in keyof Around]: Put | null }>({ head: null, foot: null });

/**
 * The scrolling body of a sheet route, and of any page with fields: what is being typed stays above the keyboard.
 * Android's sheet looks for it when it is laid out, and only then leaves drags to it. So it has to be there from the
 * first drawing on, and to stay: what is still loading, and the steps of a longer way, belong inside.
 */
export function SheetScroll({
  ref,
  style = fill,
  bodyRef,
  keyboardDismissMode,
  children,
  ...props
}: SheetScrollProps) {
  const [{ head, foot }, setAround] = useState<Around>({ head: null, foot: null });
  const [footHeight, setFootHeight] = useState(0);
  const { isLow } = useSheetRoom();
  const put = useCallback<Put>((place, content) => setAround((now) => ({ ...now, [place]: content })), []);
  const places = useMemo(() => ({ head: put, foot: isLow ? null : put }), [put, isLow]);
  return (
    <View style={style}>
      {head}
      <View ref={bodyRef} collapsable={false} style={body}>
        <KeyboardAwareScrollView
          ref={ref as Ref<KeyboardAwareScrollViewRef>}
          // Android's sheet takes what can be pulled to refresh for a list at its top, and would follow every drag down.
          nestedScrollEnabled={!props.refreshControl}
          keyboardShouldPersistTaps="handled"
          // A browser also scrolls by itself, to the field that is typed into, which would then lose the focus.
          {...(isAndroid
            ? { keyboardDismissMode }
            : keyboardDismissMode === 'on-drag' && { onTouchMove: Keyboard.dismiss })}
          bottomOffset={space[6] + (foot ? footHeight : 0)}
          {...props}
        >
          <AroundContext value={places}>{children}</AroundContext>
        </KeyboardAwareScrollView>
      </View>
      {foot && <Foot onHeight={setFootHeight}>{foot}</Foot>}
    </View>
  );
}

const fill: ViewStyle = { flex: 1 };
const body: ViewStyle = { flexGrow: 1, flexShrink: 1 };

/** Anywhere inside the body: what stands above it and doesn't scroll. */
export function SheetHead({ children }: { children: ReactNode }) {
  return usePlaced('head', children) ? null : children;
}

/** Anywhere inside the body: buttons below it, in view however high the sheet stands, and above the keyboard. */
export function SheetFoot({ children }: { children: ReactNode }) {
  return usePlaced('foot', children) ? null : children;
}

/** False where the content stays in its place: without a body around, and for buttons that scroll along. */
function usePlaced(place: keyof Around, content: ReactNode): boolean {
  const put = useContext(AroundContext)[place];
  useLayoutEffect(() => put?.(place, content), [put, place, content]);
  useLayoutEffect(() => () => put?.(place, null), [put, place]);
  return put !== null;
}

function Foot({ onHeight, children }: { onHeight: (height: number) => void; children: ReactNode }) {
  const { bottom } = useSafeAreaInsets();
  const below = useContext(SheetPartBelow);
  const raised = useSharedValue(below);
  useEffect(() => {
    raised.set(withTiming(below, { duration: duration.base }));
  }, [raised, below]);
  const { height, progress } = useReanimatedKeyboardAnimation();
  const rest = Math.max(bottom, space[4]);
  const toastsAbove = useToastsAbove();
  const place = useAnimatedStyle(() => {
    // A keyboard takes the sheet all the way up.
    const open = progress.value;
    const translateY = height.value + open * (rest - space[3]) - (1 - open) * raised.value;
    return { transform: [{ translateY }] };
  });
  return (
    <Animated.View
      onLayout={(event) => {
        onHeight(event.nativeEvent.layout.height);
        toastsAbove(event);
      }}
      style={[footStyle, { paddingBottom: rest }, place]}
    >
      {children}
    </Animated.View>
  );
}

const footStyle: ViewStyle = {
  paddingTop: space[3],
  paddingHorizontal: PAGE_PAD,
  borderTopWidth: 1,
  borderTopColor: colors.hairline,
  backgroundColor: colors.bg,
};
