import type { ReactNode } from 'react';
import type { StyleProp, ViewStyle } from 'react-native';
import { Card } from '@/ui';

/** A card of the expense's page, whose blocks keep their distance by themselves. */
export const Panel = ({ children, style }: { children: ReactNode; style?: StyleProp<ViewStyle> }) => (
  <Card pad="compact" style={[{ marginBottom: 0 }, style]}>
    {children}
  </Card>
);
