/*
 * Draws a person as one pressable row: face, name, an optional amount and a tick. It works as a
 * checkbox or, with `single`, as a radio button, and the role and the shape of the tick change
 * together. The row keeps no choice of its own: `checked` comes from the parent, which must update
 * it after `onPress`.
 */
import type { ReactNode } from 'react';
import { StyleSheet } from 'react-native';
import { shortNameLines } from '../base/font-scale';
import { colors, control, space } from '../base/tokens';
import { Press } from '../controls/press';
import type { PersonFace } from '../people';
import { FaceAvatar } from '../people/face-avatar';
import { Text } from '../text/text';
import { NameLine } from './name-line';
import { TickBox } from './tick-box';

type PersonOptionProps = {
  person: PersonFace;
  name: string;
  checked: boolean;
  /**
   * Gets no argument, so the parent has to know which person the row stands for and whether the
   * press ticks or unticks.
   */
  onPress: () => void;
  /** Between the name and the tick. */
  amount?: ReactNode;
  /** How that amount is spoken. */
  amountLabel?: string;
  /** Only one person can be chosen. */
  single?: boolean;
  /** Without the line along the top. */
  first?: boolean;
};

/** One person to choose in a list. */
export function PersonOption({
  person,
  name,
  checked,
  onPress,
  amount,
  amountLabel,
  single = false,
  first = false,
}: PersonOptionProps) {
  // The spoken name may differ from the drawn one: the person's own label comes first, and `name`
  // steps in when that label is empty.
  const spokenName = person.label || name;
  return (
    <Press
      role={single ? 'radio' : 'checkbox'}
      selected={checked}
      label={amountLabel ? `${spokenName}, ${amountLabel}` : spokenName}
      onPress={onPress}
      style={[styles.row, !first && styles.line]}
      pressedStyle={{ opacity: 0.6 }}
    >
      <FaceAvatar face={person} />
      <NameLine
        name={
          <Text variant="bodyStrong" numberOfLines={shortNameLines(name)}>
            {name}
          </Text>
        }
      >
        {amount}
      </NameLine>
      <TickBox checked={checked} round={single} />
    </Press>
  );
}

/**
 * The negative outline offset draws the focus ring inside the row, where a list that clips its
 * overflow cannot cut it off.
 */
const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: space[3],
    minHeight: control.row,
    outlineOffset: -2,
  },
  line: { borderTopWidth: StyleSheet.hairlineWidth, borderTopColor: colors.hairline },
});
