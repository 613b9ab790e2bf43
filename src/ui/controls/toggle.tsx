import { Switch } from 'react-native';
import { colors } from '../base/tokens';

export type ToggleProps = {
  /** What a screen reader says; as a rule the title of its row. */
  label: string;
  value: boolean;
  onValueChange: (value: boolean) => void;
  disabled?: boolean;
};

/** The app's on/off switch. The phone's own doesn't know `aria-label`. */
export function Toggle({ label, value, onValueChange, disabled }: ToggleProps) {
  return (
    <Switch
      accessibilityLabel={label}
      value={value}
      onValueChange={onValueChange}
      disabled={disabled}
      trackColor={{ false: colors.border, true: colors.text }}
      thumbColor={colors.card}
      style={{ transform: [{ scale: 0.85 }], marginHorizontal: -4, marginVertical: -2 }}
    />
  );
}
