import type { ReactNode } from 'react';
import { View } from 'react-native';

type UnreachableProps = { when: boolean; children: ReactNode };

/** Keeps screen readers and the keyboard from what shows only in passing. */
export function Unreachable({ when, children }: UnreachableProps) {
  return (
    <View
      aria-hidden={when}
      importantForAccessibility={when ? 'no-hide-descendants' : 'auto'}
      pointerEvents="box-none"
      style={{ flex: 1 }}
    >
      {children}
    </View>
  );
}
