import { createContext, type ReactNode, type Ref, useContext, useEffect, useState } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import {
  KeyboardAwareScrollView,
  type KeyboardAwareScrollViewProps,
  type KeyboardAwareScrollViewRef,
  useReanimatedKeyboardAnimation,
} from 'react-native-keyboard-controller';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { colors, duration, PAGE_PAD, space } from './tokens';

/** How much of the sheet around a screen lies below the edge of the display: phones lay a half-high sheet out whole. */
export const SheetPartBelow = createContext(0);

type SheetScrollProps = Omit<KeyboardAwareScrollViewProps, 'style'> & {
  ref?: Ref<KeyboardAwareScrollViewRef>;
  /** The frame's: it fills what there is, unless told otherwise. */
  style?: StyleProp<ViewStyle>;
  /** Buttons below the content, in view however high the sheet stands, and above the keyboard. */
  foot?: ReactNode;
};

/**
 * The scrolling body of a sheet route, and of any page with fields: what is being typed stays above the keyboard.
 * Android's sheet looks for it when it is laid out and leaves drags alone only then, so it has to be there from the
 * first drawing on: what is still loading belongs inside.
 */
export function SheetScroll({ style = fill, foot, children, ...props }: SheetScrollProps) {
  const [footHeight, setFootHeight] = useState(0);
  return (
    <View style={style}>
      <KeyboardAwareScrollView
        nestedScrollEnabled
        keyboardShouldPersistTaps="handled"
        bottomOffset={space[6] + (foot ? footHeight : 0)}
        {...props}
      >
        {children}
      </KeyboardAwareScrollView>
      {foot && <SheetFoot onHeight={setFootHeight}>{foot}</SheetFoot>}
    </View>
  );
}

const fill: ViewStyle = { flex: 1 };

function SheetFoot({ onHeight, children }: { onHeight: (height: number) => void; children: ReactNode }) {
  const { bottom } = useSafeAreaInsets();
  const below = useContext(SheetPartBelow);
  const raised = useSharedValue(below);
  useEffect(() => {
    raised.set(withTiming(below, { duration: duration.base }));
  }, [raised, below]);
  const { height, progress } = useReanimatedKeyboardAnimation();
  const rest = Math.max(bottom, space[4]);
  const place = useAnimatedStyle(() => {
    // A keyboard takes the sheet all the way up.
    const open = progress.value;
    const translateY = height.value + open * (rest - space[3]) - (1 - open) * raised.value;
    return { transform: [{ translateY }] };
  });
  return (
    <Animated.View
      onLayout={({ nativeEvent }) => onHeight(nativeEvent.layout.height)}
      style={[foot, { paddingBottom: rest }, place]}
    >
      {children}
    </Animated.View>
  );
}

const foot: ViewStyle = {
  paddingTop: space[3],
  paddingHorizontal: PAGE_PAD,
  borderTopWidth: 1,
  borderTopColor: colors.hairline,
  backgroundColor: colors.bg,
};
