import { StyleSheet, View } from 'react-native';
import Svg, { Line } from 'react-native-svg';
import { avatarSize, colors, space } from '../../base/tokens';
import { TILE_WIDTH } from './expense-tile';

/** Between expense rows: as far in as their text. */
export function ExpenseDivider() {
  return <Hairline inset={TILE_WIDTH + space[3]} />;
}

/** Between compact rows; the dotted one is where another group begins. */
export function Separator({ kind }: { kind: 'hairline' | 'dotted' }) {
  return kind === 'dotted' ? <DottedRule /> : <Hairline inset={avatarSize.md + space[3]} />;
}

function DottedRule() {
  return (
    <View aria-hidden>
      <Svg width="100%" height={1}>
        <Line x1="0" y1="0.5" x2="100%" y2="0.5" stroke={colors.borderStrong} strokeDasharray="1 3" />
      </Svg>
    </View>
  );
}

function Hairline({ inset }: { inset: number }) {
  return (
    <View
      style={{
        marginLeft: inset,
        borderTopWidth: StyleSheet.hairlineWidth,
        borderTopColor: colors.border,
      }}
    />
  );
}
