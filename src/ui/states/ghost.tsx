/*
 * Draws a small card with a badge hanging over its upper right corner, hidden from screen readers
 * and deaf to touches. The card holds the caller's children or, without them, a sketch. One entry
 * of the size table gives the measures of both card and badge, so the two stay in proportion. The
 * badge shows an icon if there is one, else a letter whose colour depends on which letter it is.
 */
import type { ReactNode } from 'react';
import { type StyleProp, type TextStyle, View, type ViewStyle } from 'react-native';
import { alpha, blend } from '../base/palette';
import { bold, colors, iconSize, isAndroid } from '../base/tokens';
import { Icon, type IconName } from '../icons/icon';
import { Text } from '../text/text';
import { GhostShapes, SmallGhostShapes } from './ghost-shapes';
import { ghostGrey } from './skeleton';

export type GhostKind =
  'rows' | 'balance' | 'person' | 'checklist' | 'trip' | 'tiles' | 'chat' | 'calendar' | 'settings' | 'page';

type GhostProps = {
  /**
   * Matters only at size `md` and without children, as the small sketch takes no kind.
   */
  kind?: GhostKind;
  /** The badge's letter: "0" nothing yet, "✓" all done, "!" a problem, "×" to be removed, "i", "+" or "?". */
  badge?: string;
  /** In place of the badge's letter. */
  icon?: IconName;
  /** Shown on the card in place of a sketch. */
  children?: ReactNode;
  size?: 'md' | 'sm';
  /** The children at full strength. */
  solid?: boolean;
};

/**
 * `width` and `height` hold for a sketch only; with children the card follows its content. `up`
 * and `out` are how far the badge stands beyond the card: at `md`, 20 of its 48 pixels lie to the
 * right of the edge.
 */
const SIZES = {
  md: {
    width: 160,
    height: 100,
    pad: 14,
    gap: 9,
    tile: 48,
    corner: 15,
    up: 18,
    out: 20,
    glyph: 26,
    line: 32,
  },
  sm: { width: 132, height: 78, pad: 12, gap: 8, tile: 42, corner: 13, up: 16, out: 18, glyph: 23, line: 28 },
};

/** The small grey sketch above an empty state, a problem or a confirmation. Decoration only. */
export function Ghost({
  kind = 'rows',
  badge = '0',
  icon,
  children,
  size = 'md',
  solid = false,
}: GhostProps) {
  const at = SIZES[size];
  // An empty string, 0, null or false counts as no children and brings the sketch back, while an
  // empty array counts as content and leaves a blank card.
  const content = Boolean(children);
  return (
    <View
      aria-hidden
      style={[
        { marginBottom: 22, pointerEvents: 'none' },
        content ? { width: solid ? 280 : 240 } : { width: at.width, height: at.height },
      ]}
    >
      <View
        style={[
          content ? { minHeight: 72 } : { flex: 1 },
          {
            padding: at.pad,
            gap: at.gap,
            justifyContent: 'center',
            borderRadius: 20,
            backgroundColor: colors.card,
            boxShadow: `0px 20px 40px ${alpha(colors.text, 0.07)}, 0px 2px 6px ${alpha(colors.text, 0.04)}`,
          },
          clipped,
        ]}
      >
        {content ? (
          <View style={{ opacity: solid ? 1 : 0.45 }}>{children}</View>
        ) : size === 'sm' ? (
          <SmallGhostShapes />
        ) : (
          <GhostShapes kind={kind} />
        )}
      </View>
      <Badge at={at} badge={badge} icon={icon} />
    </View>
  );
}

/**
 * Cuts the content off at the rounded corners. The badge has to stay beside the clipped card, not
 * inside it, or the part beyond the edge would vanish.
 */
const clipped: ViewStyle = { overflow: 'hidden' };

function Badge({ at, badge, icon }: { at: (typeof SIZES)['md']; badge: string; icon?: IconName }) {
  // Both copies of the letter share this look, so they differ only in place and colour. At `md`
  // the 32-pixel line is centred in the 48-pixel tile at 8, and the copy stands at 7, one pixel
  // higher. Font scaling is off because the tile has a fixed size.
  const letter: StyleProp<TextStyle> = {
    ...bold,
    fontSize: at.glyph,
    lineHeight: at.line,
    textAlign: 'center',
  };
  return (
    <View
      style={{
        position: 'absolute',
        top: -at.up,
        right: -at.out,
        width: at.tile,
        height: at.tile,
        borderRadius: at.corner,
        backgroundColor: colors.card,
        boxShadow: `0px 10px 24px ${alpha(colors.text, 0.1)}, inset 0px -2px 0px ${alpha(colors.text, 0.04)}`,
        alignItems: 'center',
        justifyContent: 'center',
      }}
    >
      {icon ? (
        <Icon name={icon} size={iconSize.lg} color={blend(colors.card, colors.text, 0.42)} />
      ) : (
        <>
          {/* A sliver of this copy shows above the letter and gives it an edge. */}
          <Text
            allowFontScaling={false}
            color={alpha(colors.text, 0.08)}
            style={[letter, { position: 'absolute', left: 0, right: 0, top: (at.tile - at.line) / 2 - 1 }]}
          >
            {badge}
          </Text>
          <Text allowFontScaling={false} color={badgeColor(badge)} style={[letter, letterEdge]}>
            {badge}
          </Text>
        </>
      )}
    </View>
  );
}

/**
 * A hard edge of the card's colour, one pixel below the letter. Android gets the separate shadow
 * properties, the other platforms the CSS form.
 */
const letterEdge = isAndroid
  ? { textShadowColor: colors.card, textShadowOffset: { width: 0, height: 1 }, textShadowRadius: 0 }
  : ({ textShadow: `0px 1px 0px ${colors.card}` } as TextStyle);

/**
 * Compares exact characters: "×" is the multiplication sign, so a plain "x" falls through to the
 * grey, as do "0", "+" and "?".
 */
function badgeColor(badge: string): string {
  if (badge === '✓') return blend(colors.card, colors.positive, 0.38);
  if (badge === '!' || badge === '×') return blend(colors.card, colors.negative, 0.38);
  if (badge === 'i') return blend(colors.card, colors.accentInk, 0.4);
  return ghostGrey(0.18);
}
