import type { ReactNode } from 'react';
import Animated, { useAnimatedStyle } from 'react-native-reanimated';
import { clamp01 } from '../../base/clamp01';
import { colors, control, elevation, iconSize, PAGE_PAD, radius, space } from '../../base/tokens';
import { Text } from '../../text/text';
import { Press } from '../press';
import type { ChoiceMotion } from './menu-motion';

export type PlusMenuOption = {
  key: string;
  label: string;
  icon: (color: string, size: number) => ReactNode;
  onPress: () => void;
};

/** From one choice to the next, and from the button to the first. */
export const CHOICE_STEP = 64;

const CIRCLE = control.pill;

/** The circle's size as it leaves the button. */
const DROP_START_SCALE = 0.6;

type ChoiceProps = {
  option: PlusMenuOption;
  motion: ChoiceMotion;
  /** The height of the button's middle above the bottom. */
  centre: number;
  /** How far it goes from there; negative, as that is up. */
  rise: number;
  open: boolean;
  onPress: () => void;
};

/** One choice of the menu: a label and an icon that come out of the button. */
export function Choice({ option, motion: { progress, fade }, centre, rise, open, onPress }: ChoiceProps) {
  const risen = useAnimatedStyle(() => ({ transform: [{ translateY: rise * progress.value }] }));
  const grown = useAnimatedStyle(() => {
    const part = clamp01(progress.value);
    return {
      opacity: progress.value > 0.001 ? 1 : 0,
      transform: [{ scale: DROP_START_SCALE + (1 - DROP_START_SCALE) * part }],
    };
  });
  const faded = useAnimatedStyle(() => ({ opacity: fade.value }));

  return (
    <Animated.View
      pointerEvents={open ? 'box-none' : 'none'}
      aria-hidden={!open}
      importantForAccessibility={open ? 'auto' : 'no-hide-descendants'}
      style={[
        {
          position: 'absolute',
          left: PAGE_PAD,
          // Its circle stands above the middle of the larger button.
          right: PAGE_PAD + (control.fab - CIRCLE) / 2,
          bottom: centre - CIRCLE / 2,
          alignItems: 'flex-end',
        },
        risen,
      ]}
    >
      <Press
        label={option.label}
        onPress={onPress}
        tabIndex={open ? 0 : -1}
        style={{
          flexDirection: 'row',
          alignItems: 'center',
          maxWidth: '100%',
          height: CIRCLE,
          gap: space[3],
          borderRadius: radius.sm,
        }}
        pressedStyle={{ opacity: 0.7 }}
      >
        <Animated.View
          style={[
            {
              flexShrink: 1,
              paddingHorizontal: space[3],
              paddingVertical: space[2],
              borderRadius: radius.sm,
              backgroundColor: colors.card,
            },
            elevation.raised,
            faded,
          ]}
        >
          <Text variant="bodyStrong" numberOfLines={1} adjustsFontSizeToFit>
            {option.label}
          </Text>
        </Animated.View>
        <Animated.View
          style={[
            {
              width: CIRCLE,
              height: CIRCLE,
              borderRadius: radius.full,
              backgroundColor: colors.text,
              alignItems: 'center',
              justifyContent: 'center',
            },
            elevation.float,
            grown,
          ]}
        >
          <Animated.View style={faded}>{option.icon(colors.onInk, iconSize.md)}</Animated.View>
        </Animated.View>
      </Press>
    </Animated.View>
  );
}
