import { createContext, type RefObject, useContext } from 'react';
import type { View } from 'react-native';

/** A face that can show its name: the host measures the view and puts the bubble beside it. */
export type NameTipAnchor = { id: string; text: string; ref: RefObject<View | null> };

/** Where the finger is, from the anchor's corner and on the screen. */
type NameTipTouch = { x: number; y: number; absoluteX: number; absoluteY: number };

/** What the app's one name-tip host offers to the faces below it. */
export type NameTipHostOperations = {
  /** Returns what takes the anchor away again. */
  register: (anchor: NameTipAnchor) => () => void;
  open: (id: string, touch: NameTipTouch) => void;
  move: (id: string, x: number, y: number) => void;
  close: () => void;
};

export const NameTipContext = createContext<NameTipHostOperations | null>(null);

/** The host above, if there is one. */
export function useNameTip(): NameTipHostOperations | null {
  return useContext(NameTipContext);
}
