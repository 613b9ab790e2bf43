/*
 * Draws a setting as a pressable row and, while it is open, a card of options right under it. The
 * parent owns `open`: a press calls `onToggle`, and the new value comes back as a prop. On
 * opening, the row also hands its own ref to the function found in `RevealContext`, if there is
 * one. Layout, entering and exiting animations are all left out when motion is reduced.
 */
import { type ReactNode, useContext, useRef, useState } from 'react';
import type { View } from 'react-native';
import Animated, { FadeIn } from 'react-native-reanimated';
import { nameLines } from '../base/font-scale';
import { fadeAway, glide } from '../base/glide';
import { duration, reduceMotion } from '../base/motion';
import { colors, radius, rowRipple, space } from '../base/tokens';
import { Press } from '../controls/press';
import type { IconName } from '../icons/icon';
import { ListRow } from '../lists/list-row';
import type { PersonFace } from '../people';
import { RevealContext } from '../sheets/use-reveal';
import { Text } from '../text/text';
import { FaceStack } from './face-stack';
import { TurningChevron } from './turning-chevron';

type ChoiceRowProps = {
  icon: IconName;
  label: string;
  /**
   * Besides choosing the small title, this lifts the single-line limit from the label, so a long
   * one may wrap.
   */
  labelSmall?: boolean;
  /** Shown when there are no faces, and always spoken. */
  value: string;
  /**
   * One face or more takes the place of the written `value` in the row. The spoken label is still
   * built from `value`, so it has to make sense without the faces.
   */
  faces?: readonly PersonFace[];
  open?: boolean;
  onToggle: () => void;
  /** Above the options. */
  hint?: string;
  /** Without the line along the top. */
  first?: boolean;
  /** The options, which show while it is open. */
  children?: ReactNode;
};

/** A setting that is a choice among people, with its options in a card under it. */
export function ChoiceRow({
  icon,
  label,
  labelSmall = false,
  value,
  faces = [],
  open = false,
  onToggle,
  hint,
  first,
  children,
}: ChoiceRowProps) {
  // Held in state, so the answer from the first render lasts as long as the row is mounted and its
  // animations do not switch on or off halfway.
  const [still] = useState(reduceMotion);
  // The ref sits on the outer view, which holds both the row and its card of options, so whoever
  // receives it can measure the two together.
  const row = useRef<View>(null);
  const reveal = useContext(RevealContext);
  return (
    <Animated.View ref={row} layout={still ? undefined : glide}>
      <Press
        label={`${label}, ${value}`}
        aria-expanded={open}
        onPress={() => {
          onToggle();
          // `open` is still the value this render was drawn with, even after `onToggle`, so
          // `!open` means the press is opening the row. Closing reveals nothing, and without a
          // provider that gives a function the call is skipped.
          if (!open) reveal?.(row);
        }}
        ripple={rowRipple}
        // The card around the rows would cut off a focus ring.
        style={{ outlineOffset: -2 }}
      >
        <ListRow
          bare
          first={first}
          icon={icon}
          tint={colors.textMuted}
          title={label}
          titleSmall={labelSmall}
          singleLine={!labelSmall}
          value={
            faces.length > 0 ? (
              <FaceStack people={faces} />
            ) : (
              <Text variant="bodyStrong" numberOfLines={nameLines()}>
                {value}
              </Text>
            )
          }
          right={<TurningChevron open={open} />}
        />
      </Press>
      {open && (
        <Animated.View
          entering={still ? undefined : FadeIn.duration(duration.base)}
          exiting={still ? undefined : fadeAway}
          style={{ backgroundColor: colors.card, borderRadius: radius.md, paddingHorizontal: space[4] }}
        >
          {hint && (
            <Text variant="caption" color={colors.textMuted} style={{ marginTop: space[3] }}>
              {hint}
            </Text>
          )}
          {children}
        </Animated.View>
      )}
    </Animated.View>
  );
}
