import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { colors, control, iconSize, pressedOpacity, radius, space, Text } from '@/ui';
import { Press } from '@/ui/controls/press';
import { Icon, type IconName } from '@/ui/icons/icon';

type CategoryChipProps = {
  label: string;
  icon: IconName;
  selected?: boolean;
  /** Without it the chip only shows. */
  onPress?: () => void;
  disabled?: boolean;
  style?: StyleProp<ViewStyle>;
};

/** A category to choose. */
export function CategoryChip({
  label,
  icon,
  selected = false,
  onPress,
  disabled = false,
  style,
}: CategoryChipProps) {
  const ink = selected ? colors.onInk : colors.text;
  const look = [
    styles.chip,
    selected && { backgroundColor: colors.text, borderColor: colors.text },
    disabled && { opacity: 0.4 },
    style,
  ];
  const content = (
    <>
      <Icon name={icon} size={iconSize.sm} color={ink} />
      <Text variant="captionMedium" color={ink} numberOfLines={1}>
        {label}
      </Text>
    </>
  );
  if (!onPress) return <View style={look}>{content}</View>;
  return (
    <Press
      label={label}
      selected={selected}
      disabled={disabled}
      onPress={onPress}
      reach={(control.target - control.chip) / 2}
      style={look}
      pressedStyle={{ opacity: pressedOpacity }}
    >
      {content}
    </Press>
  );
}

type CategoryCircleProps = {
  icon: IconName;
  label: string;
  size?: number;
  /** With a line around it. */
  edge?: boolean;
  style?: StyleProp<ViewStyle>;
};

/** A category as a round sign. */
export function CategoryCircle({ icon, label, size = 44, edge = false, style }: CategoryCircleProps) {
  return (
    <View
      accessible
      role="img"
      aria-label={label}
      style={[styles.circle, { width: size, height: size }, edge && styles.edge, style]}
    >
      <Icon name={icon} size={size >= 40 ? iconSize.md : iconSize.sm} color={colors.text} />
    </View>
  );
}

const edge = { borderWidth: StyleSheet.hairlineWidth, borderColor: colors.border };
const styles = StyleSheet.create({
  chip: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: space[2],
    height: control.chip,
    paddingHorizontal: space[3],
    borderRadius: radius.sm,
    backgroundColor: colors.card,
    ...edge,
  },
  edge,
  circle: {
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radius.full,
    backgroundColor: colors.card,
  },
});
