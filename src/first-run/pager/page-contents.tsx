import type { ReactNode } from 'react';
import { View } from 'react-native';

type PageContentsProps = { active: boolean; children: ReactNode };

/** What stands on a page; screen readers and the keyboard reach only the current one. */
export function PageContents({ active, children }: PageContentsProps) {
  return (
    <View
      // Phones would move the whole page to another parent while it slides.
      collapsable={false}
      aria-hidden={!active}
      importantForAccessibility={active ? 'auto' : 'no-hide-descendants'}
      pointerEvents="box-none"
      style={{ flex: 1 }}
    >
      {children}
    </View>
  );
}
