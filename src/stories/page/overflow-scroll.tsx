import { type ReactNode, useState } from 'react';
import { type LayoutChangeEvent, ScrollView, type ViewStyle } from 'react-native';

export type Room = { width: number; height: number };

/** How much room a view has, once it is known. */
export function useRoom() {
  const [room, setRoom] = useState<Room | null>(null);
  const onLayout = ({ nativeEvent: { layout } }: LayoutChangeEvent) => {
    const { width, height } = layout;
    if (width === 0 || height === 0) return;
    if (width !== room?.width || height !== room.height) setRoom({ width, height });
  };
  return { room, onLayout };
}

type OverflowScrollProps = {
  contentStyle?: ViewStyle;
  /** A function is called once the room is known. */
  children: ReactNode | ((room: Room) => ReactNode);
};

/**
 * Scrolls what doesn't fit, which only large text on a small screen brings about. Otherwise drags belong to the page's
 * own gestures.
 */
export function OverflowScroll({ contentStyle, children }: OverflowScrollProps) {
  const { room, onLayout } = useRoom();
  const [contentHeight, setContentHeight] = useState(0);
  return (
    <ScrollView
      style={{ flex: 1 }}
      contentContainerStyle={[{ flexGrow: 1 }, contentStyle]}
      scrollEnabled={room !== null && contentHeight > room.height + 1}
      showsVerticalScrollIndicator={false}
      onContentSizeChange={(_, height) => setContentHeight(height)}
      onLayout={onLayout}
    >
      {typeof children === 'function' ? room && children(room) : children}
    </ScrollView>
  );
}
