import { type ComponentType, createContext, type ReactNode, type RefObject, useContext } from 'react';
import type { View } from 'react-native';

/** A face that can show its name: the host measures the view and puts the bubble beside it. */
export type NameTipAnchor = { id: string; text: string; ref: RefObject<View | null> };

/** Where the finger is, from the anchor's corner and on the screen. */
type NameTipTouch = { x: number; y: number; absoluteX: number; absoluteY: number };

/** What a name-tip host offers to the faces below it. */
export type NameTipHostOperations = {
  /** Returns what takes the anchor away again. */
  register: (anchor: NameTipAnchor) => () => void;
  open: (id: string, touch: NameTipTouch) => void;
  move: (id: string, x: number, y: number) => void;
  close: () => void;
};

type NameTips = NameTipHostOperations & {
  /** A host for what stands in a sheet, since that lies over the app's own. */
  SheetHost: ComponentType<{ children: ReactNode }>;
};

export const NameTipContext = createContext<NameTips | null>(null);

/** The host above, if there is one. */
export function useNameTip(): NameTips | null {
  return useContext(NameTipContext);
}
