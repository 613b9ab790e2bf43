import type { Ref } from 'react';
import { View, type ViewProps } from 'react-native';

/** Children side by side, their centres on one line. */
export function Row({ style, ...props }: ViewProps & { ref?: Ref<View> }) {
  return <View {...props} style={[{ flexDirection: 'row', alignItems: 'center' }, style]} />;
}
