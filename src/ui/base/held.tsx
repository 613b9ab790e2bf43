import type { ReactNode } from 'react';
import { View } from 'react-native';

type HeldProps = {
  held: boolean;
  /** It stands within a scrolling body, and is as high as what it holds. */
  inScroll?: boolean;
  children: ReactNode;
};

/** Takes no touches while held. Whoever holds it closes the keyboard. */
export function Held({ held, inScroll = false, children }: HeldProps) {
  return (
    <View
      // Phones would move all that it holds to another parent each time.
      collapsable={false}
      importantForAccessibility={held ? 'no-hide-descendants' : 'auto'}
      pointerEvents={held ? 'none' : 'auto'}
      style={!inScroll && { flex: 1 }}
    >
      {children}
    </View>
  );
}
