import { useState } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { colors } from '../base/tokens';

const DASH = 4;
const GAP = 4;

type DashedRuleProps = { color?: string; thickness?: number; style?: StyleProp<ViewStyle> };

/** A dashed line across the width that it gets. */
export function DashedRule({ color = colors.border, thickness = 1, style }: DashedRuleProps) {
  const [width, setWidth] = useState(0);
  const dashes = Math.ceil(width / (DASH + GAP));
  return (
    <View
      aria-hidden
      onLayout={({ nativeEvent: { layout } }) => {
        // Rounding moves the measured width back and forth by a fraction.
        setWidth((held) => (Math.abs(layout.width - held) > 1 ? layout.width : held));
      }}
      style={[{ flexDirection: 'row', height: thickness, overflow: 'hidden' }, style]}
    >
      {Array.from({ length: dashes }, (_, index) => (
        <View
          // biome-ignore lint/suspicious/noArrayIndexKey: one dash is like another
          key={index}
          style={{
            width: DASH,
            height: thickness,
            marginRight: GAP,
            flexShrink: 0,
            backgroundColor: color,
          }}
        />
      ))}
    </View>
  );
}
