/*
 * Draws a toast's button, which runs the action and then has the caller take the toast away. In
 * large letters, where `ToastWords` puts the button below the message, a negative margin cancels
 * its own side padding, so the label lines up with the text.
 */
import { useLargeLetters } from '../base/font-scale';
import { colors, control, iconSize, rippleOnInk, space } from '../base/tokens';
import { Press } from '../controls/press';
import { Icon } from '../icons/icon';
import { Text } from '../text/text';

type ToastButtonProps = {
  action: { label: string; onPress: () => void };
  onHide: () => void;
};

/** A toast's one button, like "Undo". The toast has then done its work. */
export function ToastButton({ action, onHide }: ToastButtonProps) {
  // Below the words it begins where they do.
  const marginLeft = useLargeLetters() ? -space[3] : 0;
  return (
    <Press
      label={action.label}
      reach={space[1]}
      ripple={{ color: rippleOnInk }}
      onPress={() => {
        // The action goes first: if it throws, the toast stays. A promise it returns is not
        // awaited.
        action.onPress();
        onHide();
      }}
      style={{
        flexDirection: 'row',
        alignItems: 'center',
        gap: space[1],
        minHeight: control.buttonSm,
        marginLeft,
        paddingHorizontal: space[3],
        outlineColor: colors.onInk,
        outlineOffset: -4,
      }}
    >
      {action.label === 'Undo' && <Icon name="arrow-undo" size={iconSize.sm} color={colors.onInk} />}
      <Text variant="bodyStrong" color={colors.onInk}>
        {action.label}
      </Text>
    </Press>
  );
}
