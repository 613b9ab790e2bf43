/*
 * Draws the dark row for a toast that reports a success: a tick, the message, and where given a
 * second line and an action button. It keeps no state of its own; the button and the hook that
 * ends the toast both hide it through the record's id.
 */
import { View } from 'react-native';
import { colors, elevation, iconSize, radius, space, Text } from '@/ui';
import { nameLines } from '@/ui/base/font-scale';
import { Icon } from '@/ui/icons/icon';
import { hideToast, type ToastRecord } from '@/ui/toasts';
import { ToastButton } from '@/ui/toasts/toast-button';
import { ToastWords } from '@/ui/toasts/toast-words';
import { useToastEnd } from '@/ui/toasts/use-toast-end';

/** Celebrates a step, which may still be undone. */
export function SuccessToast({ toast }: { toast: ToastRecord }) {
  const { id, message, action, success } = toast;
  // A record may come without success details; the message then stands alone and is also the whole
  // label.
  const line = success?.line;
  useToastEnd({ message, line, action }, () => hideToast(id));

  // Message and line form one accessible element, read out together as “message. line”. The button
  // is passed beside it, not inside, so that a screen reader can still reach it on its own.
  return (
    <View
      aria-live="polite"
      style={[
        {
          flexDirection: 'row',
          alignItems: 'center',
          gap: space[3],
          minHeight: 52,
          paddingVertical: space[2],
          paddingLeft: space[3],
          paddingRight: action ? space[1] : space[4],
          borderRadius: radius.md,
          backgroundColor: colors.text,
        },
        elevation.float,
      ]}
    >
      <Tick />
      <ToastWords button={action && <ToastButton action={action} onHide={() => hideToast(id)} />}>
        <View accessible aria-label={line ? `${message}. ${line}` : message}>
          <Text variant="bodyStrong" color={colors.onInk} numberOfLines={nameLines(2)}>
            {message}
          </Text>
          {line && (
            <Text variant="caption" color={colors.onInkMuted} numberOfLines={nameLines(2)}>
              {line}
            </Text>
          )}
        </View>
      </ToastWords>
    </View>
  );
}

/**
 * Width and height have to stay equal, or the full radius gives a pill instead of a circle.
 */
function Tick() {
  return (
    <View
      style={{
        width: 28,
        height: 28,
        borderRadius: radius.full,
        backgroundColor: colors.positive,
        alignItems: 'center',
        justifyContent: 'center',
      }}
    >
      <Icon name="checkmark" size={iconSize.sm} color={colors.onInk} />
    </View>
  );
}
