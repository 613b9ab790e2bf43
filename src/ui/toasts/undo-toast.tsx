import { View, type ViewStyle } from 'react-native';
import { nameLines } from '../base/font-scale';
import { Row } from '../base/row';
import { colors, control, elevation, iconSize, radius, space } from '../base/tokens';
import { Press } from '../controls/press';
import { Icon } from '../icons/icon';
import { Text } from '../text/text';
import { type UndoToastRecord, undoStore } from './undo-store';

/** The bar of the undo store's message. Draw each message under a key of its own. */
export function UndoToast({ toast }: { toast: UndoToastRecord }) {
  const action = toast.failed ? 'Try again' : 'Undo';
  return (
    <View aria-live="polite" style={[bar, elevation.float]}>
      {toast.undo ? (
        <Press
          label={`${toast.message}. ${action}`}
          onPress={() => undoStore.take(toast.id)}
          style={[line, { outlineColor: colors.onInk, outlineOffset: -4 }]}
          pressedStyle={{ opacity: 0.8 }}
        >
          <Message text={toast.message} />
          {!toast.failed && <Icon name="arrow-undo" size={iconSize.sm} color={colors.onInk} />}
          <Text variant="bodyStrong" color={colors.onInk}>
            {action}
          </Text>
        </Press>
      ) : (
        <Row style={line}>
          <Message text={toast.message} />
        </Row>
      )}
    </View>
  );
}

function Message({ text }: { text: string }) {
  return (
    <Text color={colors.onInk} numberOfLines={nameLines()} style={{ flex: 1 }}>
      {text}
    </Text>
  );
}

const bar: ViewStyle = { borderRadius: radius.sm, backgroundColor: colors.text };

const line: ViewStyle = {
  flexDirection: 'row',
  alignItems: 'center',
  gap: space[2],
  minHeight: Math.max(control.buttonSm, control.target),
  paddingHorizontal: space[4],
};
