/*
 * Puts an icon in the middle of a round, coloured ground. Interface icons and feature icons each
 * have their own tile, and both hand the ground to the same `Disc`. They differ in their defaults:
 * the first takes fixed colours from the tokens, the second the ink and wash of the feature's
 * family.
 */
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { alpha } from '../base/palette';
import { colors, iconSize, radius } from '../base/tokens';
import { HoviIcon, type HoviIconName, hoviIconStyle } from './hovi-icon';
import { Icon, type IconName } from './icon';

/** The usual diameter of a tile. */
const ICON_SIZE = 32;

/** A colour as the soft ground behind an icon of the same colour. */
export function wash(color: string, opacity = 0.14): string {
  // The default of 0.14 equals the wash of the coral, green and navy families, so a ground made
  // here matches theirs in strength.
  return alpha(color, opacity);
}

type IconTileProps = { icon: IconName; tint?: string; background?: string; size?: number };

/**
 * The icon keeps the size `iconSize.md` whatever the tile's size is; a larger `size` only widens
 * the ground around it.
 */
export function IconTile({
  icon,
  tint = colors.text,
  background = colors.sunk,
  size = ICON_SIZE,
}: IconTileProps) {
  return (
    <Disc size={size} background={background}>
      <Icon name={icon} size={iconSize.md} color={tint} />
    </Disc>
  );
}

type HoviIconTileProps = {
  icon: HoviIconName;
  /**
   * The icon's colour; the ink of the feature's family when absent.
   */
  tint?: string;
  /**
   * Replaces the family's wash.
   */
  background?: string;
  size?: number;
  active?: boolean;
};

export function HoviIconTile({ icon, tint, background, size = ICON_SIZE, active }: HoviIconTileProps) {
  // Here the icon grows with the tile: 32 * 0.56 is 17.92, rounded to 18. An absent `tint` is
  // passed on as undefined, which makes `HoviIcon` fall back to the family's ink.
  return (
    <Disc size={size} background={background ?? hoviIconStyle(icon).wash}>
      <HoviIcon name={icon} size={Math.round(size * 0.56)} color={tint} active={active} />
    </Disc>
  );
}

/**
 * Equal width and height with the full radius make the circle. The icon isn't clipped to it, so
 * its size has to fit.
 */
function Disc({ size, background, children }: { size: number; background: string; children: ReactNode }) {
  return (
    <View
      style={{
        width: size,
        height: size,
        borderRadius: radius.full,
        backgroundColor: background,
        alignItems: 'center',
        justifyContent: 'center',
      }}
    >
      {children}
    </View>
  );
}
