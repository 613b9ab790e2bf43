import { View } from 'react-native';
import { colors, radius, space } from '../base/tokens';
import { Glyph } from '../icons/glyph';
import { iconGlyphs } from '../icons/icon-glyphs';

type TickBoxProps = {
  checked: boolean;
  /** For a choice of one. */
  round?: boolean;
  /** Its line while it is not ticked. */
  edge?: string;
};

/** The picture of a tick; the row around it tells screen readers. */
export function TickBox({ checked, round = false, edge = colors.textFaint }: TickBoxProps) {
  return (
    <View
      aria-hidden
      style={{
        width: SIZE,
        height: SIZE,
        borderRadius: round ? radius.full : 6,
        borderWidth: 1.5,
        borderColor: checked ? colors.text : edge,
        backgroundColor: checked ? colors.text : 'transparent',
        alignItems: 'center',
        justifyContent: 'center',
      }}
    >
      {checked && (
        <Glyph glyph={iconGlyphs.checkmark} size={SIZE - space[2]} color={colors.onInk} strokeWidth={2.5} />
      )}
    </View>
  );
}

const SIZE = 22;
