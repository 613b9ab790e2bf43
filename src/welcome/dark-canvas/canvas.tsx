import { type ReactNode, useState } from 'react';
import { type StyleProp, useWindowDimensions, type ViewStyle } from 'react-native';
import Animated, { FadeInDown, type SharedValue } from 'react-native-reanimated';
import { reduceMotion, spring } from '@/ui/motion';
import { SignInBackdrop } from '@/welcome/sign-in';

export const FlowBackdrop = ({ shade }: { shade?: SharedValue<number> }) => (
  <SignInBackdrop drift shade={shade} />
);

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
