/*
 * Draws a header with the number of done rows and, while open, the rows themselves in a card. The
 * parent owns the open state: a press only calls `onToggle`, and the new `open` then mounts or
 * unmounts the rows and turns the chevron. The optional action is a button of its own beside the
 * header, so pressing it doesn't fold anything.
 */
import { type ReactNode, useState } from 'react';
import { View } from 'react-native';
import Animated, { FadeIn, FadeOut, useAnimatedStyle } from 'react-native-reanimated';
import { plural } from '@/money/text';
import { colors, duration, iconSize, Row, space, Text } from '@/ui';
import { reduceMotion } from '@/ui/base/motion';
import { useOnOff } from '@/ui/base/use-on-off';
import { Press } from '@/ui/controls/press';
import { Icon } from '@/ui/icons/icon';
import { listCard } from './look';

type DoneFoldProps = {
  count: number;
  open: boolean;
  onToggle: () => void;
  /** A step for all the done rows, at the right of the header. */
  action?: { label: string; onPress: () => void };
  children: ReactNode;
};

/** The ticked rows, folded away under their number. */
export function DoneFold({ count, open, onToggle, action, children }: DoneFoldProps) {
  return (
    <View style={{ marginTop: space[3], gap: space[1] }}>
      <Row style={{ justifyContent: 'space-between', gap: space[3] }}>
        <Press
          label={`Done, ${plural(count, 'item')}`}
          aria-expanded={open}
          onPress={onToggle}
          reach={8}
          style={{ flexDirection: 'row', alignItems: 'center', gap: space[1] }}
          pressedStyle={{ opacity: 0.6 }}
        >
          <Text variant="micro" color={colors.textMuted}>
            Done · {count}
          </Text>
          <Chevron open={open} />
        </Press>
        {action && (
          <Press label={action.label} onPress={action.onPress} reach={8} pressedStyle={{ opacity: 0.6 }}>
            <Text variant="caption" color={colors.textMuted}>
              {action.label}
            </Text>
          </Press>
        )}
      </Row>
      {open && <Rows>{children}</Rows>}
    </View>
  );
}

function Rows({ children }: { children: ReactNode }) {
  // `reduceMotion` is passed, not called, so React runs it once per mount. As the rows mount anew
  // at each opening, a changed setting counts from the next one, and appearing and leaving agree.
  const [still] = useState(reduceMotion);
  return (
    <Animated.View
      entering={still ? undefined : FadeIn.duration(duration.base)}
      exiting={still ? undefined : FadeOut.duration(duration.fast)}
      style={listCard}
    >
      {children}
    </Animated.View>
  );
}

function Chevron({ open }: { open: boolean }) {
  const turn = useOnOff(open, duration.fast);
  // `turn` runs between 0 and 1: closed is 0 degrees, halfway 90, and open 180, which points the
  // chevron up.
  const turned = useAnimatedStyle(() => ({ transform: [{ rotate: `${180 * turn.value}deg` }] }));
  return (
    <Animated.View style={turned}>
      <Icon name="chevron-down" size={iconSize.sm} color={colors.textMuted} />
    </Animated.View>
  );
}
