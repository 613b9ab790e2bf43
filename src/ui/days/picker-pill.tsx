/*
 * Draws a pressable pill with an icon and one line of text, and picks its three colours as a set
 * from the two flags. It keeps no state: the parent says whether the chooser is open and whether
 * the pill is lit, and hears of a press through `onPress`.
 */
import { MAX_FONT_SCALE_TIGHT } from '../base/font-scale';
import { colors, control, iconSize, radius, space } from '../base/tokens';
import { Press } from '../controls/press';
import { Icon, type IconName } from '../icons/icon';
import { Text } from '../text/text';

type PickerPillProps = {
  text: string;
  icon: IconName;
  /** The chooser behind it is open. */
  open: boolean;
  /** It stands for the present choice. */
  lit: boolean;
  accessibilityLabel: string;
  onPress: () => void;
};

/** A pill among chips that opens a chooser. */
export function PickerPill({ text, icon, open, lit, accessibilityLabel, onPress }: PickerPillProps) {
  // Open wins over lit, so a pill that is both takes the open colours. `selected` still follows
  // `lit` alone, so the choice is reported even while those colours hide it.
  const look = open ? OPEN : lit ? LIT : RESTING;
  return (
    <Press
      label={accessibilityLabel}
      aria-expanded={open}
      selected={lit}
      onPress={onPress}
      reach={6}
      style={{
        height: control.chip,
        flexDirection: 'row',
        alignItems: 'center',
        gap: space[2],
        paddingHorizontal: space[3],
        borderRadius: radius.sm,
        backgroundColor: look.ground,
      }}
      pressedStyle={look === RESTING && { backgroundColor: colors.border }}
    >
      <Icon name={icon} size={iconSize.sm} color={look.icon} />
      <Text
        variant="captionMedium"
        color={look.text}
        tabular
        numberOfLines={1}
        maxFontSizeMultiplier={MAX_FONT_SCALE_TIGHT}
      >
        {text}
      </Text>
    </Press>
  );
}

const OPEN = { ground: colors.text, icon: colors.onInk, text: colors.onInk };
const LIT = { ground: colors.selection, icon: colors.onSelection, text: colors.onSelection };
/**
 * The pressed style compares `look` with this very object, so only a resting pill changes its
 * ground under a finger. A copy with equal colours would not match.
 */
const RESTING = { ground: colors.sunk, icon: colors.textMuted, text: colors.text };
