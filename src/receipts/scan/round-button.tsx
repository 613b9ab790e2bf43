/*
 * Draws the scanner's round icon button, which serves as a plain button or as an on/off switch.
 */
import { colors, iconSize, pressedOpacity, radius } from '@/ui';
import { Press } from '@/ui/controls/press';
import { Icon, type IconName } from '@/ui/icons/icon';
import { ROUND_BUTTON } from './scan-frame';

type RoundButtonProps = {
  icon: IconName;
  label: string;
  onPress: () => void;
  /** For a switch: whether it is on. */
  checked?: boolean;
};

/**
 * Whether checked is given at all decides the role: false still makes a switch, one that is off. A
 * plain button must leave it out, or screen readers would announce a switch.
 */
export const RoundButton = ({ icon, label, onPress, checked }: RoundButtonProps) => (
  <Press
    label={label}
    role={checked === undefined ? 'button' : 'switch'}
    selected={checked}
    onPress={onPress}
    style={{
      width: ROUND_BUTTON,
      height: ROUND_BUTTON,
      borderRadius: radius.full,
      backgroundColor: colors.card,
      alignItems: 'center',
      justifyContent: 'center',
    }}
    pressedStyle={{ opacity: pressedOpacity }}
  >
    <Icon name={icon} size={iconSize.lg} color={colors.text} />
  </Press>
);
