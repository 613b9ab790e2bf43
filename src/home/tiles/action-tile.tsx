/*
 * Draws a shortcut as a round disc with an icon, an optional badge on its edge and a label below.
 * The tone decides the fill of the disc and the colour of the icon together. What is seen as a
 * number on the badge is also put into words for screen readers, as part of the label of the whole
 * button.
 */
import { type DimensionValue, StyleSheet, View } from 'react-native';
import { colors, control, iconSize, MAX_FONT_SCALE_TIGHT, pressedOpacity, radius, space, Text } from '@/ui';
import { textScale } from '@/ui/base/scaled-text';
import { Press } from '@/ui/controls/press';
import { HoviIcon, type HoviIconName } from '@/ui/icons/hovi-icon';
import { Icon, type IconName } from '@/ui/icons/icon';

type ActionTileProps = {
  /** A feature's own icon; else `ionicon`, a general one. */
  icon?: HoviIconName;
  /**
   * Used just when no icon is given; with neither, the disc stays empty.
   */
  ionicon?: IconName;
  /**
   * Shown below the disc and spoken by screen readers; its exact text also decides how a badge is
   * read out.
   */
  label: string;
  /** "coral" marks what goes on right now. */
  tone?: 'outline' | 'coral';
  /**
   * The default of 25% puts four tiles in a row.
   */
  width?: DimensionValue;
  /** How many things wait there, as text. */
  badge?: string | null;
  onPress: () => void;
};

/** A round shortcut to one thing to do. */
export function ActionTile({
  icon,
  ionicon,
  label,
  tone = 'outline',
  width = '25%',
  badge,
  onPress,
}: ActionTileProps) {
  // Sets the accent fill, the matching ink and the active form of a feature icon, so the three
  // can't disagree.
  const active = tone === 'coral';
  const ink = active ? colors.onAccent : colors.text;
  // With larger letters a long label would shrink, and look smaller than those beside it.
  const lines = label.includes(' ') && textScale() > 1 ? 2 : 1;
  // A label on one line may shrink to three quarters of its size; one that gets two lines wraps
  // and keeps its size. So 'Add expense' wraps with enlarged text, while 'Activity' has no space
  // to break at and shrinks.
  return (
    <Press
      label={tileLabel(label, badge)}
      onPress={onPress}
      style={[styles.tile, { width }]}
      pressedStyle={{ opacity: pressedOpacity }}
    >
      <View style={[styles.disc, active && { backgroundColor: colors.accent }]}>
        {icon ? (
          <HoviIcon name={icon} size={iconSize.lg} color={ink} active={active} />
        ) : (
          ionicon && <Icon name={ionicon} size={iconSize.lg} color={ink} />
        )}
        {badge && (
          <View style={styles.badge}>
            <Text
              variant="bodyStrong"
              tabular
              color={colors.onAccent}
              numberOfLines={1}
              adjustsFontSizeToFit
              minimumFontScale={0.5}
              maxFontSizeMultiplier={MAX_FONT_SCALE_TIGHT}
              style={{ alignSelf: 'stretch', textAlign: 'center' }}
            >
              {badge}
            </Text>
          </View>
        )}
      </View>
      <Text
        variant="caption"
        numberOfLines={lines}
        adjustsFontSizeToFit={lines === 1}
        minimumFontScale={0.75}
        maxFontSizeMultiplier={MAX_FONT_SCALE_TIGHT}
        style={{ alignSelf: 'stretch', textAlign: 'center', marginTop: space[2] }}
      >
        {label}
      </Text>
    </Press>
  );
}

/** "Shopping, 3 to buy" */
function tileLabel(label: string, badge?: string | null): string {
  // Null and an empty text both count as no badge here and in the drawing above. The text "0"
  // would count as a badge, so whoever passes it decides whether zero shows.
  if (!badge) return label;
  // The wording hangs on the exact label 'House alerts'; with any other label a badge is read as
  // 'to buy'. Renaming that tile, or giving a badge to a new one, means a change here too.
  return `${label}, ${badge} ${label === 'House alerts' ? 'active' : 'to buy'}`;
}

/**
 * Width and height in one number, with half of it, 11, as the radius, which makes a circle.
 */
const BADGE = 22;

/**
 * The badge is placed absolutely, 7 points beyond the top right of the disc, so it moves neither
 * the icon nor the label. Longer badge text shrinks to fit inside the circle.
 */
const styles = StyleSheet.create({
  tile: { alignItems: 'center', paddingHorizontal: space[1], paddingBottom: space[3] },
  disc: {
    width: control.fab,
    height: control.fab,
    borderRadius: radius.full,
    backgroundColor: colors.sunk,
    alignItems: 'center',
    justifyContent: 'center',
  },
  badge: {
    position: 'absolute',
    top: -7,
    right: -7,
    width: BADGE,
    height: BADGE,
    borderRadius: BADGE / 2,
    paddingHorizontal: 2,
    justifyContent: 'center',
    backgroundColor: colors.accent,
    boxShadow: '0px 1px 3px rgba(0, 0, 0, 0.2)',
  },
});
