/*
 * Shows a short message below the header and takes it away after a while. The hook keeps the
 * message and its timer, and the component only draws the text it is given. The fade at the end
 * runs when the component is unmounted, so it should be rendered just while the hook holds a
 * toast.
 */
import { useEffect, useState } from 'react';
import Animated, { FadeInUp, FadeOut } from 'react-native-reanimated';
import { colors, elevation, iconSize, radius, space, Text } from '@/ui';
import { reduceMotion } from '@/ui/base/motion';
import type { HeaderCollapse } from '@/ui/headers';
import { useRiseWithBand } from '@/ui/headers';
import { Icon } from '@/ui/icons/icon';

const TOAST_MS = 2500;

export function useTripToast() {
  const [toast, setToast] = useState<{ key: number; text: string } | null>(null);
  useEffect(() => {
    if (!toast) return;
    const timer = setTimeout(() => setToast(null), TOAST_MS);
    // A toast that replaces another after 2 seconds gets its own full 2.5; without this the older
    // timer would remove it after half a second.
    return () => clearTimeout(timer);
  }, [toast]);
  // Each call makes a new object, so even the same text again restarts the timer.
  return [toast, (text: string) => setToast({ key: Date.now(), text })] as const;
}

type AddedToastProps = { text: string; top: number; collapse: HeaderCollapse };

/** Hangs below the header and rises with its edge. */
export function AddedToast({ text, top, collapse }: AddedToastProps) {
  // Read once at mount; a setting changed while the toast shows has no effect on it.
  const [still] = useState(reduceMotion);
  const raised = useRiseWithBand(collapse);
  return (
    <Animated.View
      aria-live="polite"
      style={[
        {
          position: 'absolute',
          top: top + space[3],
          left: 0,
          right: 0,
          alignItems: 'center',
          pointerEvents: 'none',
        },
        raised,
      ]}
    >
      <Animated.View
        entering={still ? undefined : FadeInUp.duration(220)}
        exiting={still ? undefined : FadeOut.duration(300)}
        style={[
          {
            flexDirection: 'row',
            alignItems: 'center',
            gap: space[2],
            paddingVertical: space[2],
            paddingHorizontal: space[4],
            borderRadius: radius.full,
            backgroundColor: colors.text,
          },
          elevation.float,
        ]}
      >
        <Icon name="flash-outline" size={iconSize.sm} color={colors.onInk} />
        <Text variant="captionMedium" color={colors.onInk}>
          {text}
        </Text>
      </Animated.View>
    </Animated.View>
  );
}
