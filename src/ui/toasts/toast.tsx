import { View } from 'react-native';
import { nameLines } from '../base/font-scale';
import { colors, control, elevation, radius, space } from '../base/tokens';
import { Text } from '../text/text';
import { ToastButton } from './toast-button';
import { ToastWords } from './toast-words';
import { useToastEnd } from './use-toast-end';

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
  useToastEnd({ message, action }, onHide);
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
      <ToastWords button={action && <ToastButton action={action} onHide={onHide} />}>
        <Text color={colors.onInk} numberOfLines={nameLines(MAX_LINES)} style={{ paddingVertical: space[2] }}>
          {message}
        </Text>
      </ToastWords>
    </View>
  );
}
