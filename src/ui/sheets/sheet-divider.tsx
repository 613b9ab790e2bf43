import { StyleSheet, View } from 'react-native';
import { colors, space } from '../base/tokens';

/** A line between the groups of a sheet. */
export function SheetDivider() {
  return (
    <View
      style={{
        height: StyleSheet.hairlineWidth,
        marginVertical: space[2],
        backgroundColor: colors.border,
      }}
    />
  );
}
