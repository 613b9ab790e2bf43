import { useEffect, useRef, useState } from 'react';
import { View } from 'react-native';
import { colors, control, elevation, radius, space } from '../base/tokens';
import { Text } from '../text/text';
import { ToastButton } from './toast-button';
import { undoTime } from './undo-store';

/** How long a toast stays. */
const TOAST_MS = 2500;
/** Two lines take longer to read. */
const TWO_LINES_MS = 4000;
/** A line holds about so many letters. */
const LINE_LETTERS = 45;

/** How long a toast stays that says this; a button must be read, decided on and reached. */
export function toastTime({
  message,
  line,
  action,
}: {
  message: string;
  line?: string;
  action?: object;
}): number {
  if (action) return undoTime();
  return line || message.length > LINE_LETTERS ? TWO_LINES_MS : TOAST_MS;
}

type ToastProps = {
  message: string;
  /** The one button, like "Undo". */
  action?: { label: string; onPress: () => void };
  /** Its time is over: the caller takes it away. Each toast is drawn under a key of its own. */
  onHide: () => void;
};

/** Room for a message to give its reason. */
const MAX_LINES = 3;

/** The dark bar that confirms a step or reports a failure, and goes by itself. `ToastMotion` moves it. */
export function Toast({ message, action, onHide }: ToastProps) {
  const [time] = useState(() => toastTime({ message, action }));
  const latestOnHide = useRef(onHide);
  useEffect(() => {
    latestOnHide.current = onHide;
  });
  useEffect(() => {
    const timer = setTimeout(() => latestOnHide.current(), time);
    return () => clearTimeout(timer);
  }, [time]);

  return (
    <View
      aria-live="polite"
      style={[
        {
          flexDirection: 'row',
          alignItems: 'center',
          gap: space[2],
          minHeight: control.buttonSm,
          paddingLeft: space[4],
          paddingRight: action ? space[1] : space[4],
          borderRadius: radius.sm,
          backgroundColor: colors.text,
        },
        elevation.float,
      ]}
    >
      <Text color={colors.onInk} numberOfLines={MAX_LINES} style={{ flex: 1, paddingVertical: space[2] }}>
        {message}
      </Text>
      {action && <ToastButton action={action} onHide={() => latestOnHide.current()} />}
    </View>
  );
}
