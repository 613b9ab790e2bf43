import type { ReactNode } from 'react';
import { View } from 'react-native';

type HeldProps = { held: boolean; children: ReactNode };

/** Takes no touches while held. Whoever holds it closes the keyboard. */
export function Held({ held, children }: HeldProps) {
  return (
    <View
      importantForAccessibility={held ? 'no-hide-descendants' : 'auto'}
      pointerEvents={held ? 'none' : 'auto'}
      style={{ flex: 1 }}
    >
      {children}
    </View>
  );
}
