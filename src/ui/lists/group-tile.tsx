/*
 * Draws a fixed-width card with an icon above a title and a caption. The look and the content are
 * built once and then put into one of two shells: a pressable one when `onPress` is given, else a
 * plain view. Both carry the same spoken label.
 */
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { nameLines, TightText } from '../base/font-scale';
import { colors, elevation, pressedOpacity, radius, space } from '../base/tokens';
import { Press } from '../controls/press';
import type { IconName } from '../icons/icon';
import { IconTile } from '../icons/icon-tile';
import { Text } from '../text/text';

const GROUP_TILE_WIDTH = 152;

type GroupTileProps = {
  icon: IconName;
  title: string;
  caption: string;
  onPress?: () => void;
  style?: StyleProp<ViewStyle>;
};

/** A small tile for a house or a trip. */
export function GroupTile({ icon, title, caption, onPress, style }: GroupTileProps) {
  // Title "Beach" with caption "3 people" is spoken as "Beach, 3 people".
  const label = `${title}, ${caption}`;
  // The caller's style comes last, so it can override the tile's own, the width included.
  const look = [tile, elevation.flat, style];
  const content = (
    <>
      <IconTile icon={icon} />
      <View>
        <TightText>
          <Text variant="bodyStrong" numberOfLines={nameLines()}>
            {title}
          </Text>
          <Text variant="caption" color={colors.textMuted} numberOfLines={nameLines()}>
            {caption}
          </Text>
        </TightText>
      </View>
    </>
  );
  // With nothing to press, the tile is still one stop for a screen reader, as a group and not a
  // button.
  if (!onPress) {
    return (
      <View accessible role="group" aria-label={label} style={look}>
        {content}
      </View>
    );
  }
  return (
    <Press
      label={label}
      readsContent
      onPress={onPress}
      style={look}
      pressedStyle={{ opacity: pressedOpacity }}
    >
      {content}
    </Press>
  );
}

const tile: ViewStyle = {
  width: GROUP_TILE_WIDTH,
  padding: space[4],
  gap: space[3],
  backgroundColor: colors.card,
  borderRadius: radius.md,
  borderWidth: 1,
  borderColor: colors.border,
};
