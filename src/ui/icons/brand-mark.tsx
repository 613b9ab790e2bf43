import { View } from 'react-native';
import Svg, { Path } from 'react-native-svg';
import { palette } from '../base/palette';
import { colors } from '../base/tokens';

/** Width to height of the wordmark. */
const WORDMARK_RATIO = 1275 / 580;
const GLYPH_RATIO = 350 / 460;

// All shapes lie in one drawing space, so that the glyph's are the wordmark's third letter as they stand.
const WORDMARK_WINDOW = '35 130 1275 580';
const GLYPH_WINDOW = '665 153 350 460';

const LETTER_H =
  'M85 195A42 42 0 0 1 169 195V342.8A128 128 0 0 1 341 463V571A42 42 0 0 1 257 571V463A44 44 0 0 0 169 463V571A42 42 0 0 1 85 571Z';
const LETTER_O =
  'M365 474A139 139 0 1 1 643 474A139 139 0 1 1 365 474ZM449 474A55 55 0 1 0 559 474A55 55 0 1 0 449 474Z';
const LETTER_V =
  'M672 377V397.2A188 188 0 0 0 739.2 541.2L813 603.2A42 42 0 0 0 867 603.2L940.8 541.2A188 188 0 0 0 1008 397.2V377A42 42 0 0 0 924 377V397.2A104 104 0 0 1 886.8 476.9L840 516.2L793.2 476.9A104 104 0 0 1 756 397.2V377A42 42 0 0 0 672 377Z';
const ROOF =
  'M694.1 229L820.1 161A42 42 0 0 1 859.9 161L985.9 229A42 42 0 0 1 946.1 303L840 245.7L733.9 303A42 42 0 0 1 694.1 229Z';
const LETTER_I =
  'M1053 377A42 42 0 0 1 1137 377V505A24 24 0 0 0 1161 529A42 42 0 0 1 1161 613A108 108 0 0 1 1053 505ZM1045 231A50 50 0 1 1 1145 231A50 50 0 1 1 1045 231Z';

/** The letter under its roof, alone. */
export function BrandGlyph({ size, color = palette.marigold }: { size: number; color?: string }) {
  return (
    // The width is seldom whole, and browsers would cut off the part of a pixel.
    <Svg width={size * GLYPH_RATIO} height={size} viewBox={GLYPH_WINDOW} style={{ overflow: 'visible' }}>
      <GlyphShapes color={color} />
    </Svg>
  );
}

type WordmarkProps = {
  height: number;
  onDark?: boolean;
  /** One colour for the letters and the glyph. */
  tint?: string;
};

/** The product's name in its own letters. */
function BrandWordmark({ height, onDark = false, tint }: WordmarkProps) {
  const ink = tint ?? (onDark ? colors.onInk : palette.ink);
  return (
    <Svg width={Math.round(height * WORDMARK_RATIO)} height={height} viewBox={WORDMARK_WINDOW}>
      <Path d={LETTER_H} fill={ink} fillRule="evenodd" />
      <Path d={LETTER_O} fill={ink} fillRule="evenodd" />
      <GlyphShapes color={tint ?? palette.marigold} />
      <Path d={LETTER_I} fill={ink} fillRule="evenodd" />
    </Svg>
  );
}

type BrandMarkProps = {
  size?: number;
  withWordmark?: boolean;
  onDark?: boolean;
  tint?: string;
};

/** The brand as one picture that screen readers call by its name. */
export function BrandMark({ size = 40, withWordmark = true, onDark = false, tint }: BrandMarkProps) {
  return (
    <View
      accessible
      accessibilityRole="image"
      accessibilityLabel="Hovi"
      accessibilityIgnoresInvertColors
      style={!withWordmark && { width: size, height: size, alignItems: 'center', justifyContent: 'center' }}
    >
      {withWordmark ? (
        <BrandWordmark height={size} onDark={onDark} tint={tint} />
      ) : (
        <BrandGlyph size={size} color={tint} />
      )}
    </View>
  );
}

function GlyphShapes({ color }: { color: string }) {
  return (
    <>
      <Path d={LETTER_V} fill={color} fillRule="evenodd" />
      <Path d={ROOF} fill={color} fillRule="evenodd" />
    </>
  );
}
