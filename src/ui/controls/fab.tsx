/*
 * Pins a round icon button to the bottom right corner, above the safe area, and passes the height
 * of its top edge to the toasts' layout hook. One sum feeds both, so button and reported room move
 * together.
 */
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import {
  colors,
  control,
  discRipple,
  elevation,
  iconSize,
  PAGE_PAD,
  radius,
  rippleOnInk,
} from '../base/tokens';
import { Icon, type IconName } from '../icons/icon';
import { useToastRoom } from '../toasts/toast-room';
import { Press } from './press';

type FABProps = {
  icon: IconName;
  label: string;
  onPress: () => void;
  /** Extra lift above its usual place. */
  bottom?: number;
};

/** The round button that floats above a page. */
export function FAB({ icon, label, onPress, bottom = 0 }: FABProps) {
  const safe = useSafeAreaInsets();
  const fromBottom = PAGE_PAD + safe.bottom + bottom;
  // With a safe inset of 34 and a `bottom` of 10, the button stands at `PAGE_PAD` + 44, and the
  // height reported is `control.fab` more.
  useToastRoom(fromBottom + control.fab);
  return (
    <Press
      label={label}
      onPress={onPress}
      ripple={discRipple(control.fab, rippleOnInk)}
      style={[
        {
          position: 'absolute',
          right: PAGE_PAD,
          bottom: fromBottom,
          width: control.fab,
          height: control.fab,
          borderRadius: radius.full,
          backgroundColor: colors.text,
          alignItems: 'center',
          justifyContent: 'center',
        },
        elevation.float,
      ]}
    >
      <Icon name={icon} size={iconSize.lg} color={colors.onInk} />
    </Press>
  );
}
