import type { ReactNode } from 'react';
import { View } from 'react-native';
import { useLargeLetters } from '../base/font-scale';

type ToastWordsProps = { button: ReactNode; children: ReactNode };

/** What a toast says, with its button beside it: in large letters below, as they would leave each other no room. */
export function ToastWords({ button, children }: ToastWordsProps) {
  const isBelow = useLargeLetters();
  return (
    <>
      <View style={{ flex: 1 }}>
        {children}
        {isBelow && button}
      </View>
      {!isBelow && button}
    </>
  );
}
