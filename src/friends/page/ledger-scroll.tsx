import { type RefCallback, useCallback } from 'react';
import { type ScrollViewProps, View } from 'react-native';
import Animated, { type AnimatedRef } from 'react-native-reanimated';

export type LogScrollRef = AnimatedRef<Animated.ScrollView>;

type LedgerScrollProps = ScrollViewProps & {
  /** The list's own. */
  ref?: RefCallback<Animated.ScrollView>;
  /** Which the page's header follows. */
  scroll: LogScrollRef;
  /** Empty space beyond the oldest line, so that the header can fold. */
  room: number;
  onLines: (height: number) => void;
};

/** The log's scroll view, which tells how high the lines are. */
export function LedgerScroll(props: LedgerScrollProps) {
  const { ref, scroll, room, onLines, contentContainerStyle, children, ...scrollProps } = props;
  // Kept: attached anew, it would tell the header that the page is at its start.
  const attach = useCallback(
    (view: Animated.ScrollView | null) => {
      scroll(view);
      ref?.(view);
    },
    [scroll, ref],
  );
  return (
    <Animated.ScrollView {...scrollProps} ref={attach}>
      <View onLayout={({ nativeEvent }) => onLines(nativeEvent.layout.height)} style={contentContainerStyle}>
        {children}
      </View>
      <View style={{ height: room }} />
    </Animated.ScrollView>
  );
}
