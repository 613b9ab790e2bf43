import type { ReactNode } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { KeyboardAwareScrollView, KeyboardStickyView } from 'react-native-keyboard-controller';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { BELOW_BAR, PAGE, SIDE } from '@/first-run/setup-chrome';
import { space } from '@/ui';
import { textScale } from '@/ui/base/scaled-text';
import { useToastsAbove } from '@/ui/toasts';

/** What the foot of a step leaves between itself and the keyboard. */
const GAP = 12;
/** The foot with its main button, which a focused field must stay clear of. */
const FOOT = 96;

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
  return (
    <View style={{ flex: 1 }}>
      <KeyboardAwareScrollView
        bottomOffset={FOOT}
        keyboardShouldPersistTaps="handled"
        showsVerticalScrollIndicator={false}
        style={{ flex: 1 }}
        contentContainerStyle={styles.content}
      >
        {children}
        {scrolls && <View style={{ marginTop: space[6] }}>{foot}</View>}
      </KeyboardAwareScrollView>
      {!scrolls && <StepFoot>{foot}</StepFoot>}
    </View>
  );
}

export function StepFoot({ children }: { children: ReactNode }) {
  const { bottom } = useSafeAreaInsets();
  const rest = Math.max(bottom, GAP);
  const toastsAbove = useToastsAbove();
  return (
    <KeyboardStickyView offset={{ closed: 0, opened: rest - GAP }}>
      <View onLayout={toastsAbove} style={[styles.foot, { paddingBottom: rest }]}>
        {children}
      </View>
    </KeyboardStickyView>
  );
}

const styles = StyleSheet.create({
  content: { paddingHorizontal: SIDE, paddingTop: BELOW_BAR, paddingBottom: space[6] },
  foot: { paddingHorizontal: SIDE, paddingTop: GAP, backgroundColor: PAGE },
});
