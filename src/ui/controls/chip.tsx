/*
 * Builds one look and one content, then puts them in a plain `View` or in a `Press`, depending on
 * whether there is something to press. Being selected sets both text and background colours and
 * overrides `tone`, which in turn overrides the muted defaults.
 */
import type { ReactNode } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { MAX_FONT_SCALE_TIGHT } from '../base/font-scale';
import { colors, control, iconSize, radius, space } from '../base/tokens';
import { Icon, type IconName } from '../icons/icon';
import { Text } from '../text/text';
import { Press } from './press';

export type ChipProps = {
  label: string;
  /** Left out where nothing is chosen. */
  selected?: boolean;
  /** Without it the chip is a tag, not a button. */
  onPress?: () => void;
  icon?: IconName;
  /** First of all, as a rule a small face. */
  leading?: ReactNode;
  trailing?: ReactNode;
  disabled?: boolean;
  /** Colours while it is not selected. */
  tone?: { bg: string; ink: string };
  style?: StyleProp<ViewStyle>;
};

/** A small pill for filters, choices and tags. */
export function Chip({
  label,
  selected,
  onPress,
  icon,
  leading,
  trailing,
  disabled = false,
  tone,
  style,
}: ChipProps) {
  const ink = selected ? colors.onSelection : (tone?.ink ?? colors.textMuted);
  // A leading element sits closer to the edge than text would. The caller's style comes last and
  // can override any of this.
  const look: StyleProp<ViewStyle> = [
    {
      height: control.chip,
      maxWidth: '100%',
      flexDirection: 'row',
      alignItems: 'center',
      gap: space[2],
      paddingLeft: leading ? space[1] : space[3],
      paddingRight: space[3],
      borderRadius: radius.sm,
      backgroundColor: selected ? colors.selection : (tone?.bg ?? colors.sunk),
      opacity: disabled ? 0.4 : 1,
    },
    style,
  ];
  // The height is fixed, so the label keeps to one line, shrinks when space is short and has its
  // font scaling capped.
  const content = (
    <>
      {leading}
      {icon && <Icon name={icon} size={iconSize.sm} color={ink} />}
      <Text
        variant="captionMedium"
        color={ink}
        numberOfLines={1}
        maxFontSizeMultiplier={MAX_FONT_SCALE_TIGHT}
        style={{ flexShrink: 1 }}
      >
        {label}
      </Text>
      {trailing}
    </>
  );

  if (!onPress) return <View style={look}>{content}</View>;
  // `reach` is half of what the chip's height lacks to `control.target`: a target of 44 and a chip
  // of 32 would give 6. A selected chip gets no pressed background, so its selection colour stays.
  return (
    <Press
      label={label}
      onPress={onPress}
      disabled={disabled}
      selected={selected}
      reach={(control.target - control.chip) / 2}
      style={look}
      pressedStyle={!selected && { backgroundColor: colors.border }}
    >
      {content}
    </Press>
  );
}
