/*
 * Lets a message be pulled to the right and calls `onReply` when it is let go far enough out. The
 * pan writes two shared values, how far the row has moved and whether letting go would answer, and
 * the animated styles follow the first without a React render.
 */
import { type ReactNode, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { Gesture, GestureDetector } from 'react-native-gesture-handler';
import Animated, { useAnimatedStyle, useSharedValue, withSpring } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { hapticToggle } from '@/platform/haptics';
import { colors, control, iconSize, space, spring } from '@/ui';
import { reduceMotion } from '@/ui/base/motion';
import { Icon } from '@/ui/icons/icon';

const REPLY_AT = control.target + space[3];
const PULL_MAX = REPLY_AT + space[5];
/**
 * Past `REPLY_AT` the row follows at 0.3 of the finger: 20 further moves it 6, until `PULL_MAX`
 * stops it.
 */
const RESISTANCE = 0.3;
/**
 * The pan starts after this much to the right and gives up after as much to the left, up or down,
 * which leaves scrolling to the list.
 */
const SLOP = 12;

type SwipeToReplyProps = { enabled: boolean; onReply: () => void; children: ReactNode };

/** A message pulled to the right far enough is answered. */
export function SwipeToReply({ enabled, onReply, children }: SwipeToReplyProps) {
  // Passed as a function, so the setting is read once, when the row mounts.
  const [still] = useState(reduceMotion);
  const offset = useSharedValue(0);
  const armed = useSharedValue(false);

  const pull = Gesture.Pan()
    .enabled(enabled)
    .activeOffsetX(SLOP)
    .failOffsetX(-SLOP)
    .failOffsetY([-SLOP, SLOP])
    .onUpdate(({ translationX }) => {
      const travel = Math.max(0, translationX);
      offset.value =
        travel <= REPLY_AT ? travel : Math.min(PULL_MAX, REPLY_AT + (travel - REPLY_AT) * RESISTANCE);
      // Follows the finger both ways: pulling back before letting go calls the answer off. The
      // haptic comes only on the step from unarmed to armed, not with every update.
      const nowArmed = travel >= REPLY_AT;
      if (nowArmed && !armed.value) scheduleOnRN(hapticToggle);
      armed.value = nowArmed;
    })
    .onEnd(() => {
      // `onEnd` runs before `onFinalize`, which clears `armed`. The gesture runs on the UI thread,
      // so the handler has to be sent over to the JS thread.
      if (armed.value) scheduleOnRN(onReply);
    })
    .onFinalize(() => {
      // Also runs for a pan that failed or was cancelled, so the row can't stay pulled out.
      armed.value = false;
      offset.value = still ? 0 : withSpring(0, spring);
    });

  const moved = useAnimatedStyle(() => ({ transform: [{ translateX: offset.value }] }));
  const sign = useAnimatedStyle(() => {
    // Halfway to `REPLY_AT` the share is 0.5, which gives half opacity and a scale of 0.8. Beyond
    // it the icon stays at full size.
    const share = Math.min(1, offset.value / REPLY_AT);
    return { opacity: share, transform: [{ scale: 0.6 + 0.4 * share }] };
  });
  return (
    <View>
      <Animated.View pointerEvents="none" style={[styles.sign, sign]}>
        <Icon name="arrow-undo" size={iconSize.md} color={colors.textMuted} />
      </Animated.View>
      <GestureDetector gesture={pull} touchAction="pan-y">
        <Animated.View style={moved}>{children}</Animated.View>
      </GestureDetector>
    </View>
  );
}

const styles = StyleSheet.create({
  sign: { position: 'absolute', left: 0, top: 0, bottom: 0, justifyContent: 'center' },
});
