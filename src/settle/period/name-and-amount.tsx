import type { ReactNode } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { Row, space } from '@/ui';

type NameAndAmountProps = { name: ReactNode; amount: ReactNode; style?: StyleProp<ViewStyle> };

/** Side by side, or the amount below where the two don’t fit: at the right edge either way. */
export const NameAndAmount = ({ name, amount, style }: NameAndAmountProps) => (
  <Row style={[{ flexWrap: 'wrap', columnGap: space[3] }, style]}>
    <View style={{ flexGrow: 1, maxWidth: '100%' }}>{name}</View>
    <View style={{ marginLeft: 'auto' }}>{amount}</View>
  </Row>
);
