/*
 * Draws the undo store's present message as a dark bar. With an undo the whole bar can be pressed
 * and hands the toast's number to `undoStore.take`; a note without one is a plain row of the same
 * measure.
 */
import { View, type ViewStyle } from 'react-native';
import { useLargeLetters } from '../base/font-scale';
import { Row } from '../base/row';
import { colors, control, elevation, iconSize, radius, space } from '../base/tokens';
import { Press } from '../controls/press';
import { Icon } from '../icons/icon';
import { Text } from '../text/text';
import { ToastWords } from './toast-words';
import { type UndoToastRecord, undoStore } from './undo-store';

/** In large letters a name takes most of these, and what became of it stands after it. */
const LARGE_LINES = 6;

/** The bar of the undo store's message. Draw each message under a key of its own. */
export function UndoToast({ toast }: { toast: UndoToastRecord }) {
  // The message is cut after so many lines.
  const lines = useLargeLetters() ? LARGE_LINES : 1;
  const word = toast.failed ? 'Try again' : 'Undo';
  // Only looks like a button: the press belongs to the bar around it, whose label joins both
  // parts, as in "Comment deleted. Undo".
  const button = toast.undo && (
    <Row style={{ gap: space[2] }}>
      {!toast.failed && <Icon name="arrow-undo" size={iconSize.sm} color={colors.onInk} />}
      <Text variant="bodyStrong" color={colors.onInk}>
        {word}
      </Text>
    </Row>
  );
  const content = (
    <ToastWords button={button}>
      <Text color={colors.onInk} numberOfLines={lines}>
        {toast.message}
      </Text>
    </ToastWords>
  );
  return (
    <View aria-live="polite" style={[bar, elevation.float]}>
      {toast.undo ? (
        <Press
          label={`${toast.message}. ${word}`}
          onPress={() => undoStore.take(toast.id)}
          style={[line, { outlineColor: colors.onInk, outlineOffset: -4 }]}
          pressedStyle={{ opacity: 0.8 }}
        >
          {content}
        </Press>
      ) : (
        <Row style={line}>{content}</Row>
      )}
    </View>
  );
}

const bar: ViewStyle = { borderRadius: radius.sm, backgroundColor: colors.text };

/**
 * Shared by the pressable bar and the plain note. The height is the larger of the two sizes, so
 * the bar never falls below `control.target`.
 */
const line: ViewStyle = {
  flexDirection: 'row',
  alignItems: 'center',
  gap: space[2],
  minHeight: Math.max(control.buttonSm, control.target),
  paddingVertical: space[2],
  paddingHorizontal: space[4],
};
