import { View } from 'react-native';
import { colors, radius } from '../base/tokens';
import { Glyph } from '../icons/glyph';
import { iconGlyphs } from '../icons/icon-glyphs';

/** The badge of a picked face or tile, pinned beyond its parent's bottom right corner. */
export function ChosenTick() {
  return (
    <View
      aria-hidden
      style={{
        position: 'absolute',
        right: -2,
        bottom: -2,
        width: 18,
        height: 18,
        borderRadius: radius.full,
        borderWidth: 2,
        borderColor: colors.card,
        backgroundColor: colors.text,
        alignItems: 'center',
        justifyContent: 'center',
        pointerEvents: 'none',
      }}
    >
      <Glyph glyph={iconGlyphs.checkmark} size={12} color={colors.onInk} strokeWidth={3} />
    </View>
  );
}
