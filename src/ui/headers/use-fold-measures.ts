import { useRef, useState } from 'react';
import type { LayoutChangeEvent, LayoutRectangle } from 'react-native';
import { useSharedValue } from 'react-native-reanimated';
import { isAndroid } from '../base/tokens';
import type { TitleLayout } from './app-header';
import type { HeaderCollapse } from './header-collapse';

type FoldMeasures<Piece extends string, Geometry> = {
  collapse: HeaderCollapse;
  /** Null while a piece that counts has not been laid out. */
  geometryOf: (boxes: Partial<Record<Piece, LayoutRectangle>>, bar: TitleLayout) => Geometry | null;
  /** Hears the open header's height, the system bar included. */
  onExpandedHeight?: (height: number) => void;
};

/** Works out a header's fold anew whenever one of its pieces has been laid out. */
export function useFoldMeasures<
  Piece extends string,
  Geometry extends { expanded: number; collapsed: number; nameRoom: number },
>({ collapse, geometryOf, onExpandedHeight }: FoldMeasures<Piece, Geometry>) {
  const geometry = useSharedValue<Geometry | null>(null);
  const [nameRoom, setNameRoom] = useState<number>();
  const boxes = useRef<Partial<Record<Piece, LayoutRectangle>>>({});
  const elements = useRef<Partial<Record<Piece, HTMLElement>>>({});
  const bar = useRef<TitleLayout | null>(null);
  const reported = useRef(0);

  const measure = () => {
    // A browser tells when a piece has another size, but not when others have moved it.
    for (const piece in elements.current) {
      const { offsetLeft: x, offsetTop: y } = elements.current[piece]!;
      boxes.current[piece] = { ...boxes.current[piece]!, x, y };
    }
    const next = bar.current && geometryOf(boxes.current, bar.current);
    if (!next) return;
    geometry.value = next;
    collapse.setBand(next.expanded, next.collapsed);
    setNameRoom((room) =>
      room !== undefined && Math.abs(room - next.nameRoom) < 0.5 ? room : next.nameRoom,
    );
    if (next.expanded === reported.current) return;
    reported.current = next.expanded;
    onExpandedHeight?.(next.expanded);
  };

  return {
    geometry,
    /** The width that the name's copy on one line may take. */
    nameRoom,
    /** The handler for a piece's `onLayout`. */
    box: (piece: Piece) => (event: LayoutChangeEvent) => {
      boxes.current[piece] = event.nativeEvent.layout;
      if (!isAndroid)
        elements.current[piece] = (event.nativeEvent as unknown as { target: HTMLElement }).target;
      measure();
    },
    measureBar: (layout: TitleLayout) => {
      bar.current = layout;
      measure();
    },
  };
}
