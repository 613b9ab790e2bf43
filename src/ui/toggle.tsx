import { Switch } from 'react-native';
import { colors } from './tokens';

type ToggleProps = {
  /** What a screen reader says; as a rule the title of its row. */
  label: string;
  value: boolean;
  onValueChange: (value: boolean) => void;
  disabled?: boolean;
};

/** The app's on/off switch. */
export function Toggle({ label, value, onValueChange, disabled }: ToggleProps) {
  return (
    <Switch
      aria-label={label}
      value={value}
      onValueChange={onValueChange}
      disabled={disabled}
      trackColor={{ false: colors.border, true: colors.text }}
      thumbColor={colors.card}
      {...browserThumb}
      style={{ transform: [{ scale: 0.85 }], marginHorizontal: -4, marginVertical: -2 }}
    />
  );
}

// The browser's switch has a second thumb colour for "on", which phones don't know.
const browserThumb = { activeThumbColor: colors.card };
