import { type ReactNode, type Ref, useEffect, useRef } from 'react';
import type { LayoutChangeEvent, ScrollView, ViewStyle } from 'react-native';
import { KeyboardChatScrollView, KeyboardEvents } from 'react-native-keyboard-controller';
import { PAGE_PAD, space } from '../base/tokens';
import { useComposerDock } from './use-composer-dock';

/** So near to its end a log counts as scrolled to it. */
const END = 8;

type MessageScrollProps = {
  ref?: Ref<ScrollView>;
  /**
   * Whether the newest message stays in view. Scrolling up ends that, scrolling back to the end begins it anew; set it
   * for each message that the user sends.
   */
  follow: { current: boolean };
  /** Of the content; few messages stand at the bottom unless it says otherwise. */
  contentContainerStyle?: ViewStyle;
  children: ReactNode;
};

/** Where the messages of a chat stand, above its composer. */
export function MessageScroll({
  ref,
  follow,
  contentContainerStyle = fromBottom,
  children,
}: MessageScrollProps) {
  const { lift } = useComposerDock();
  const scroll = useRef<ScrollView | null>(null);
  const offset = useRef(0);
  const height = useRef(0);
  // Over a phone's keyboard, people can scroll further than the content is high.
  const covered = useRef(0);
  useEffect(() => {
    const cover = (points: number) => {
      covered.current = points;
    };
    const listeners = [
      KeyboardEvents.addListener('keyboardWillShow', (keyboard) => cover(keyboard.height - lift)),
      KeyboardEvents.addListener('keyboardWillHide', () => cover(0)),
    ];
    return () => {
      for (const listener of listeners) listener.remove();
    };
  }, [lift]);
  const followOn = () => {
    if (follow.current) scroll.current?.scrollToEnd({ animated: false });
  };
  return (
    <KeyboardChatScrollView
      ref={(view) => {
        scroll.current = view as unknown as ScrollView | null;
        if (typeof ref === 'function') ref(scroll.current);
        else if (ref) ref.current = scroll.current;
      }}
      offset={lift}
      nestedScrollEnabled
      keyboardShouldPersistTaps="handled"
      scrollEventThrottle={16}
      onScroll={({ nativeEvent: { contentOffset, contentSize, layoutMeasurement } }) => {
        const rest = contentSize.height + covered.current - layoutMeasurement.height - contentOffset.y;
        // What comes in below, or a keyboard, moves the end away, but only people scroll up.
        if (rest <= END) follow.current = true;
        else if (contentOffset.y < offset.current) follow.current = false;
        offset.current = contentOffset.y;
      }}
      onContentSizeChange={followOn}
      onLayout={({ nativeEvent }: LayoutChangeEvent) => {
        if (nativeEvent.layout.height !== height.current) followOn();
        height.current = nativeEvent.layout.height;
      }}
      style={{ flex: 1 }}
      contentContainerStyle={contentContainerStyle}
    >
      {children}
    </KeyboardChatScrollView>
  );
}

const fromBottom: ViewStyle = {
  flexGrow: 1,
  justifyContent: 'flex-end',
  paddingHorizontal: PAGE_PAD,
  paddingVertical: space[3],
};
