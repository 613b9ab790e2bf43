import { useEffect, useState } from 'react';
import { View } from 'react-native';
import Animated, { FadeInDown, FadeOut } from 'react-native-reanimated';
import { Icon } from '@/ui/icon';
import { hideToast, type ToastRecord, UNDO_MS } from '@/ui/interaction/toasts';
import { reduceMotion } from '@/ui/motion';
import { Press } from '@/ui/press';
import { Text } from '@/ui/text';
import { TOAST_MS } from '@/ui/toast';
import { colors, control, duration, easing, elevation, iconSize, radius, space } from '@/ui/tokens';

/** With a second line there is more to read. */
const TWO_LINES_MS = 4000;

export function toastTime({ action, success }: Pick<ToastRecord, 'action' | 'success'>): number {
  if (action) return UNDO_MS;
  return success?.line ? TWO_LINES_MS : TOAST_MS;
}

/** Celebrates a step, which may still be undone. */
export function SuccessToast({ toast }: { toast: ToastRecord }) {
  const { id, message, action, success } = toast;
  const line = success?.line;
  const time = toastTime(toast);
  const [still] = useState(reduceMotion);
  useEffect(() => {
    const timer = setTimeout(() => hideToast(id), time);
    return () => clearTimeout(timer);
  }, [id, time]);

  return (
    <Animated.View entering={still ? undefined : enter} exiting={still ? undefined : leave}>
      <View
        aria-live="polite"
        style={[
          {
            flexDirection: 'row',
            alignItems: 'center',
            gap: space[3],
            minHeight: 52,
            paddingVertical: space[2],
            paddingLeft: space[3],
            paddingRight: action ? space[1] : space[4],
            borderRadius: radius.md,
            backgroundColor: colors.text,
          },
          elevation.float,
        ]}
      >
        <Tick />
        <View accessible aria-label={line ? `${message}. ${line}` : message} style={{ flex: 1 }}>
          <Text variant="bodyStrong" color={colors.onInk} numberOfLines={2}>
            {message}
          </Text>
          {line && (
            <Text variant="caption" color={colors.onInkMuted} numberOfLines={2}>
              {line}
            </Text>
          )}
        </View>
        {action && (
          <Press
            label={action.label}
            reach={space[1]}
            onPress={() => {
              action.onPress();
              hideToast(id);
            }}
            style={{
              flexDirection: 'row',
              alignItems: 'center',
              gap: space[1],
              minHeight: control.target,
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

function Tick() {
  return (
    <View
      style={{
        width: 28,
        height: 28,
        borderRadius: radius.full,
        backgroundColor: colors.positive,
        alignItems: 'center',
        justifyContent: 'center',
      }}
    >
      <Icon name="checkmark" size={iconSize.sm} color={colors.onInk} />
    </View>
  );
}

const enter = FadeInDown.duration(duration.fast).easing(easing);
const leave = FadeOut.duration(duration.fast);
