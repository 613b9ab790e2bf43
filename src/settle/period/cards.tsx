import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { colors, radius, space, Text } from '@/ui';

/** What stands below, with a figure or a link at its end. */
export const SectionHead = ({ label, right }: { label: string; right?: ReactNode }) => (
  <View
    style={{
      flexDirection: 'row',
      // A large sum moves below.
      flexWrap: 'wrap',
      alignItems: 'baseline',
      columnGap: space[3],
      marginTop: space[6],
      marginBottom: space[2],
    }}
  >
    <Text variant="micro" color={colors.textMuted} accessibilityRole="header" style={{ flexGrow: 1 }}>
      {label}
    </Text>
    {right}
  </View>
);

export const SettleCard = ({ children, style }: { children: ReactNode; style?: StyleProp<ViewStyle> }) => (
  <View style={[{ borderRadius: radius.md, backgroundColor: colors.card, overflow: 'hidden' }, style]}>
    {children}
  </View>
);

/** Along the top edge of a row, from `inset` on. */
export const RowDivider = ({ inset }: { inset: number }) => (
  <View
    style={{
      position: 'absolute',
      top: 0,
      left: inset,
      right: 0,
      height: StyleSheet.hairlineWidth,
      backgroundColor: colors.hairline,
      pointerEvents: 'none',
    }}
  />
);
