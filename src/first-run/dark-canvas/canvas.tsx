import { type ReactNode, useState } from 'react';
import { type StyleProp, useWindowDimensions, type ViewStyle } from 'react-native';
import Animated, { FadeInDown, type SharedValue, useSharedValue } from 'react-native-reanimated';
import { reduceMotion, spring } from '@/ui/base/motion';
import { SignInBackdrop } from '../sign-in';

/** Text stands all over these screens, and the lit windows of the photo would outshine it. */
const RESTING_SHADE = 0.68;

export function FlowBackdrop({ shade }: { shade?: SharedValue<number> }) {
  const resting = useSharedValue(RESTING_SHADE);
  return <SignInBackdrop drift shade={shade ?? resting} />;
}

type RiseProps = {
  /** The parts of a screen arrive one after another. */
  order?: number;
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
};

/** Lets its content rise into place when it is first shown. */
export function Rise({ order = 0, style, children }: RiseProps) {
  const [entering] = useState(() =>
    reduceMotion()
      ? undefined
      : FadeInDown.delay(120 + 80 * order)
          .springify()
          .damping(spring.damping + 4)
          .stiffness(spring.stiffness),
  );
  return (
    <Animated.View entering={entering} style={style}>
      {children}
    </Animated.View>
  );
}

/** The text style of a headline: a smaller one in a low window. */
export const useHeadlineVariant = (): 'title1' | 'display' =>
  useWindowDimensions().height < 700 ? 'title1' : 'display';
