/*
 * A scroll area that keeps to its end through a flag owned by the caller: a drag clears
 * `follow.current`, and a change of the content's size scrolls to the end only while the flag is
 * set. As the flag is a ref, changing it renders nothing.
 */
import { type ComponentRef, type ReactNode, useRef } from 'react';
import { KeyboardChatScrollView } from 'react-native-keyboard-controller';
import { PAGE_PAD, space } from '@/ui';
import { useComposerDock } from '@/ui/interaction/chat';

/** Where the messages stand: at the end until the user scrolls, and again after each of their own. */
export function MessageScroll({ follow, children }: { follow: { current: boolean }; children: ReactNode }) {
  const scroll = useRef<ComponentRef<typeof KeyboardChatScrollView>>(null);
  const { lift } = useComposerDock();
  return (
    <KeyboardChatScrollView
      ref={scroll}
      offset={lift}
      nestedScrollEnabled
      keyboardShouldPersistTaps="handled"
      onScrollBeginDrag={() => {
        // Fires for a finger's drag, not for the `scrollToEnd` below, so following isn't ended by
        // its own scrolling.
        follow.current = false;
      }}
      onContentSizeChange={() => {
        if (follow.current) scroll.current?.scrollToEnd({ animated: false });
      }}
      style={{ flex: 1 }}
      contentContainerStyle={{
        flexGrow: 1,
        justifyContent: 'flex-end',
        paddingHorizontal: PAGE_PAD,
        paddingVertical: space[3],
      }}
    >
      {children}
    </KeyboardChatScrollView>
  );
}
