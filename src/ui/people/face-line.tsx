import type { ReactNode } from 'react';
import { ScrollView } from 'react-native';
import { control } from '../base/tokens';

/** How far a face's square lies inside its button. */
const SQUARE_INSET = (control.target - control.buttonSm) / 2;

type FaceLineProps = {
  /** The page's side margin: the line reaches over it to the edge of the screen. */
  inset?: number;
  children: ReactNode;
};

/** Faces side by side, scrolling when there are many. */
export function FaceLine({ inset = 0, children }: FaceLineProps) {
  return (
    <ScrollView
      horizontal
      showsHorizontalScrollIndicator={false}
      keyboardShouldPersistTaps="handled"
      style={{ flexGrow: 0, marginHorizontal: -inset }}
      contentContainerStyle={{ alignItems: 'center', paddingHorizontal: Math.max(0, inset - SQUARE_INSET) }}
    >
      {children}
    </ScrollView>
  );
}
