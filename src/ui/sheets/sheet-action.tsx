/*
 * Draws one pressable row: an icon tile, a title with an optional line below it, and a mark at the
 * right end. It keeps no state; choice, disabling and the dividing line all come from the caller.
 */
import { StyleSheet, View } from 'react-native';
import { colors, control, iconSize, rowRipple, space } from '../base/tokens';
import { Press } from '../controls/press';
import { Icon, type IconName } from '../icons/icon';
import { IconTile, wash } from '../icons/icon-tile';
import { Text } from '../text/text';

type SheetActionProps = {
  icon: IconName;
  /**
   * Colours the icon and, through `wash`, the tile behind it; left out, both reach `IconTile`
   * undefined.
   */
  tint?: string;
  /**
   * Also serves as the label of the press.
   */
  title: string;
  subtitle?: string;
  onPress: () => void;
  /** The last row of its group has no line below. */
  last?: boolean;
  /** For a row that is a choice. */
  selected?: boolean;
  /**
   * Fades the row to 0.4 and takes away its ripple, besides disabling the press.
   */
  disabled?: boolean;
};

/** A row to press in a sheet. */
export function SheetAction({
  icon,
  tint,
  title,
  subtitle,
  onPress,
  last = false,
  selected,
  disabled = false,
}: SheetActionProps) {
  // Only a true `selected` draws the checkmark; false and undefined both show the chevron, though
  // `Press` still receives the value as given.
  return (
    <Press
      label={title}
      readsContent
      onPress={onPress}
      selected={selected}
      disabled={disabled}
      ripple={disabled ? undefined : rowRipple}
      style={{
        flexDirection: 'row',
        alignItems: 'center',
        gap: space[3],
        minHeight: control.row,
        paddingVertical: space[3],
        borderBottomWidth: last ? 0 : StyleSheet.hairlineWidth,
        borderBottomColor: colors.hairline,
        opacity: disabled ? 0.4 : 1,
      }}
      pressedStyle={{ opacity: 0.6 }}
    >
      <IconTile icon={icon} size={control.buttonSm} tint={tint} background={tint && wash(tint)} />
      <View style={{ flex: 1 }}>
        <Text variant="title3">{title}</Text>
        {subtitle && (
          <Text variant="caption" color={colors.textMuted}>
            {subtitle}
          </Text>
        )}
      </View>
      <Icon
        name={selected ? 'checkmark' : 'chevron-forward'}
        size={iconSize.sm}
        color={selected ? colors.text : colors.textFaint}
      />
    </Press>
  );
}
