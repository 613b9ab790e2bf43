import { View } from 'react-native';
import { colors, space } from '@/ui';
import { TICK_SIZE } from './look';

/** The line between two rows; it begins where their texts do. */
export function RowHairline() {
  return (
    <View
      style={{ height: 1, marginLeft: space[4] + TICK_SIZE + space[3], backgroundColor: colors.hairline }}
    />
  );
}
