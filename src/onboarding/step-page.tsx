import { type ReactNode, useState } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { KeyboardAwareScrollView, KeyboardStickyView } from 'react-native-keyboard-controller';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { BELOW_BAR, PAGE, SIDE } from '@/first-run/setup-chrome';
import { space } from '@/ui';
import { textScale } from '@/ui/base/scaled-text';
import { useToastsAbove } from '@/ui/toasts';

/** What the foot of a step leaves between itself and the keyboard, and a focused field above it. */
const GAP = 12;

/** Below this height (in texts of usual size) a high foot would leave too little of the content. */
const LOW_WINDOW = 700;

type StepPageProps = {
  children: ReactNode;
  foot: ReactNode;
  /** It has several buttons, and in a low window scrolls with the content. */
  highFoot?: boolean;
};

/** The body of a step: its content scrolls, its buttons stay at the foot and ride on the keyboard. */
export function StepPage({ children, foot, highFoot = false }: StepPageProps) {
  const { height } = useWindowDimensions();
  const scrolls = highFoot && height / textScale() < LOW_WINDOW;
  const [footHeight, setFootHeight] = useState(0);
  return (
    <View style={{ flex: 1 }}>
      <KeyboardAwareScrollView
        bottomOffset={GAP + (scrolls ? 0 : footHeight)}
        keyboardShouldPersistTaps="handled"
        showsVerticalScrollIndicator={false}
        style={{ flex: 1 }}
        contentContainerStyle={styles.content}
      >
        {children}
        {scrolls && <View style={{ marginTop: space[6] }}>{foot}</View>}
      </KeyboardAwareScrollView>
      {!scrolls && <StepFoot onHeight={setFootHeight}>{foot}</StepFoot>}
    </View>
  );
}

type StepFootProps = { onHeight?: (height: number) => void; children: ReactNode };

export function StepFoot({ onHeight, children }: StepFootProps) {
  const { bottom } = useSafeAreaInsets();
  const rest = Math.max(bottom, GAP);
  const toastsAbove = useToastsAbove();
  return (
    <KeyboardStickyView offset={{ closed: 0, opened: rest - GAP }}>
      <View
        onLayout={(event) => {
          onHeight?.(event.nativeEvent.layout.height);
          toastsAbove(event);
        }}
        style={[styles.foot, { paddingBottom: rest }]}
      >
        {children}
      </View>
    </KeyboardStickyView>
  );
}

const styles = StyleSheet.create({
  content: { paddingHorizontal: SIDE, paddingTop: BELOW_BAR, paddingBottom: space[6] },
  foot: { paddingHorizontal: SIDE, paddingTop: GAP, backgroundColor: PAGE },
});
