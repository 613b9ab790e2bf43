import type { ReactNode } from 'react';
import { View } from 'react-native';
import { space } from '@/ui';

/** Side by side, or the amount below where the two don’t fit. */
export const NameAndAmount = ({ name, amount }: { name: ReactNode; amount: ReactNode }) => (
  <View
    style={{ flex: 1, flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: space[3] }}
  >
    <View style={{ flexGrow: 1, maxWidth: '100%' }}>{name}</View>
    {amount}
  </View>
);
