import { TrueSheet } from '@lodev09/react-native-true-sheet';
import { Fragment, type ReactNode, useEffect, useRef, useState } from 'react';
import { GestureHandlerRootView } from 'react-native-gesture-handler';
import { useLayer } from '@/platform/layers';
import { useSheetFocus, useSheetHold } from '@/platform/sheet-focus';
import { colors, isAndroid, radius } from '../base/tokens';
import { useNameTip } from '../controls/name-tip';
import { Press } from '../controls/press';

type NativeSheetProps = {
  /** Turning false plays the closing animation; `onGone` follows. */
  presented: boolean;
  dismissible: boolean;
  /** What a screen reader calls the sheet. */
  label: string;
  /** The user dragged it away, pressed back, or tapped beside it; `onGone` follows in the same turn. */
  onUserDismiss: () => void;
  onGone: () => void;
  children: ReactNode;
};

const overGrabber = {
  position: 'absolute',
  top: 0,
  alignSelf: 'center',
  width: 52,
  height: 20,
  zIndex: 1,
  borderRadius: radius.full,
  outlineOffset: -2,
} as const;

/** One opening of the platform's modal bottom sheet: it opens when it is drawn. */
export function NativeSheet({
  presented,
  dismissible,
  label,
  onUserDismiss,
  onGone,
  children,
}: NativeSheetProps) {
  useSheetFocus(label);
  useSheetHold();
  useLayer(presented, () => dismissible && onUserDismiss());
  const NameTips = useNameTip()?.SheetHost ?? Fragment;
  const sheet = useRef<TrueSheet>(null);
  const gone = useRef(false);
  // In a browser the second half of a double press lands on the ground of the sheet that the first one opens.
  const [arrived, setArrived] = useState(isAndroid);

  // Dismissals arrive late, so they must find the callbacks of the latest drawing.
  const latest = useRef({ onUserDismiss, onGone });
  useEffect(() => {
    latest.current = { onUserDismiss, onGone };
  });

  function finish(byUser: boolean) {
    if (gone.current) return;
    gone.current = true;
    if (byUser) latest.current.onUserDismiss();
    latest.current.onGone();
  }

  // biome-ignore lint/correctness/useExhaustiveDependencies: `finish` reads nothing but refs
  useEffect(() => {
    if (presented) return;
    const hidden = sheet.current?.dismiss() ?? Promise.resolve();
    // In a browser the promise comes before the animation has ended; there `onDidDismiss` reports the end.
    hidden.then(
      () => isAndroid && finish(false),
      () => finish(false),
    );
  }, [presented]);

  return (
    <TrueSheet
      ref={sheet}
      detents={['auto']}
      initialDetentIndex={0}
      dismissible={dismissible && arrived}
      draggable={dismissible}
      grabber={dismissible}
      backgroundColor={colors.card}
      cornerRadius={radius.lg}
      accessibilityOptions={{ paneTitle: label }}
      onDidPresent={() => setArrived(true)}
      onDidDismiss={() => finish(presented)}
    >
      <GestureHandlerRootView style={{ flexGrow: 0 }}>
        {/* For the keyboard and screen readers: others press the grabber over it, and phones have Back. */}
        {dismissible && !isAndroid && (
          <Press label="Dismiss sheet" onPress={onUserDismiss} style={overGrabber} />
        )}
        <NameTips>{children}</NameTips>
      </GestureHandlerRootView>
    </TrueSheet>
  );
}
