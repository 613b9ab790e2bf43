import { useEffect, useRef } from 'react';
import { View } from 'react-native';
import Animated, { FadeInDown, FadeOut } from 'react-native-reanimated';
import { Icon } from './icon';
import { easing, reduceMotion } from './motion';
import { Press } from './press';
import { Text } from './text';
import { colors, control, duration, elevation, iconSize, radius, rippleOnInk, space } from './tokens';

/** How long a toast stays. */
export const TOAST_MS = 2500;

type ToastProps = {
  message: string;
  /** The one button, like "Undo". */
  action?: { label: string; onPress: () => void };
  /** Its time is over: the caller takes it away. Each toast is drawn under a key of its own. */
  onHide: () => void;
};

/** Room for a message to give its reason. */
const MAX_LINES = 3;

/** The dark bar that confirms a step or reports a failure, and goes by itself. */
export function Toast({ message, action, onHide }: ToastProps) {
  const latestOnHide = useRef(onHide);
  useEffect(() => {
    latestOnHide.current = onHide;
  });
  useEffect(() => {
    const timer = setTimeout(() => latestOnHide.current(), TOAST_MS);
    return () => clearTimeout(timer);
  }, []);

  return (
    <Animated.View entering={reduceMotion() ? undefined : enter} exiting={reduceMotion() ? undefined : leave}>
      <View
        aria-live="polite"
        style={[
          {
            flexDirection: 'row',
            alignItems: 'center',
            gap: space[2],
            minHeight: control.buttonSm,
            paddingLeft: space[4],
            paddingRight: action ? space[1] : space[4],
            borderRadius: radius.sm,
            backgroundColor: colors.text,
          },
          elevation.float,
        ]}
      >
        <Text color={colors.onInk} numberOfLines={MAX_LINES} style={{ flex: 1, paddingVertical: space[2] }}>
          {message}
        </Text>
        {action && (
          <Press
            label={action.label}
            onPress={() => {
              action.onPress();
              latestOnHide.current();
            }}
            reach={space[1]}
            ripple={{ color: rippleOnInk }}
            style={{
              flexDirection: 'row',
              alignItems: 'center',
              gap: space[1],
              minHeight: control.buttonSm,
              paddingHorizontal: space[3],
              outlineColor: colors.onInk,
              outlineOffset: -4,
            }}
          >
            {action.label === 'Undo' && <Icon name="arrow-undo" size={iconSize.sm} color={colors.onInk} />}
            <Text variant="bodyStrong" color={colors.onInk}>
              {action.label}
            </Text>
          </Press>
        )}
      </View>
    </Animated.View>
  );
}

const enter = FadeInDown.duration(duration.fast).easing(easing);
const leave = FadeOut.duration(duration.fast);
