/*
 * Shows a number between two round buttons that ask for one less or one more. The number belongs
 * to the parent: a press only reports -1 or 1 through `onStep`, and the figure changes when a new
 * `value` is passed in. The parent also decides the limits, since nothing here compares `value`
 * with a range.
 */
import { View } from 'react-native';
import { colors, control, iconSize, pressedOpacity, radius, space } from '../base/tokens';
import { Press } from '../controls/press';
import { Icon } from '../icons/icon';
import { Text } from '../text/text';

type StepperProps = {
  value: number;
  /**
   * Must be worked out anew whenever `value` changes: at a lowest value of 1, for example, the
   * parent passes false once `value` is 1.
   */
  canLess: boolean;
  canMore: boolean;
  lessLabel: string;
  moreLabel: string;
  /**
   * Receives the change and not the new number, so the parent adds it to the value it holds.
   */
  onStep: (step: -1 | 1) => void;
};

/** A small number between a minus and a plus button. */
export function Stepper({ value, canLess, canMore, lessLabel, moreLabel, onStep }: StepperProps) {
  return (
    <View style={{ flexDirection: 'row', alignItems: 'center', gap: space[2] }}>
      <StepButton icon="remove" label={lessLabel} enabled={canLess} onPress={() => onStep(-1)} />
      <Text variant="bodyStrong" tabular aria-live="polite" style={{ minWidth: 20, textAlign: 'center' }}>
        {value}
      </Text>
      <StepButton icon="add" label={moreLabel} enabled={canMore} onPress={() => onStep(1)} />
    </View>
  );
}

type StepButtonProps = { icon: 'remove' | 'add'; label: string; enabled: boolean; onPress: () => void };

/**
 * A button that is not enabled stays in its place, faded and deaf to presses, so the number does
 * not shift when a limit is reached.
 */
function StepButton({ icon, label, enabled, onPress }: StepButtonProps) {
  return (
    <Press
      label={label}
      onPress={onPress}
      disabled={!enabled}
      reach={space[1]}
      style={{
        width: SIZE,
        height: SIZE,
        borderRadius: radius.full,
        backgroundColor: colors.sunk,
        alignItems: 'center',
        justifyContent: 'center',
        opacity: enabled ? 1 : 0.4,
      }}
      pressedStyle={{ opacity: pressedOpacity }}
    >
      <Icon name={icon} size={iconSize.sm} color={colors.text} />
    </Press>
  );
}

/**
 * Smaller than a small button by one `space[1]`, the same measure that is passed as `reach`.
 * Change the two together.
 */
const SIZE = control.buttonSm - space[1];
