/*
 * Floats a row of emoji over its parent, in front of a full-size press area that closes it. It
 * keeps no state of its own: the parent supplies the position and the current choice, and learns
 * of the outcome through onPick and onClose.
 */
import { useEffect, useRef } from 'react';
import { StyleSheet, View } from 'react-native';
import { hapticSelect } from '@/platform/haptics';
import { useLayer } from '@/platform/layers';
import { useSheetFocus } from '@/platform/sheet-focus';
import { colors, control, elevation, isAndroid, MAX_FONT_SCALE_TIGHT, radius, space, Text } from '@/ui';
import { Press } from '@/ui/controls/press';
import { ALERT_REACTIONS } from './alert-rules';

/**
 * One touch target plus the pill's padding above and below, so it has to change together with the
 * pill and choice styles. A target of 44 with padding of 4 would give 52.
 */
export const PICKER_HEIGHT = control.target + 2 * space[1];

type ReactionPickerProps = {
  /** The pill's top left corner on the sheet. */
  x: number;
  y: number;
  /**
   * The emoji equal to this is highlighted and labelled for removal; null highlights none.
   */
  chosen: string | null;
  /** Null takes the reaction back. */
  onPick: (emoji: string | null) => void;
  onClose: () => void;
};

/** Six emoji in a pill above the faces. */
export function ReactionPicker({ x, y, chosen, onPick, onClose }: ReactionPickerProps) {
  useLayer(true, onClose);
  useSheetFocus();
  const first = useRef<View>(null);
  useEffect(() => {
    // Runs once after mounting, when the ref already points at the first emoji. Android is left
    // out.
    if (!isAndroid) first.current?.focus();
  }, []);
  return (
    <View style={StyleSheet.absoluteFill} accessibilityViewIsModal>
      <Press label="Close reactions" onPress={onClose} style={StyleSheet.absoluteFill} />
      <View style={[styles.pill, { left: x, top: y }]}>
        {ALERT_REACTIONS.map((emoji, index) => {
          const isChosen = emoji === chosen;
          return (
            <Press
              key={emoji}
              ref={index === 0 ? first : undefined}
              label={isChosen ? `Remove your ${emoji} reaction` : `React ${emoji}`}
              selected={isChosen}
              onPress={() => {
                hapticSelect();
                // The parent hears onClose before onPick, so onPick has to work even when the
                // parent has already begun to remove the picker.
                onClose();
                onPick(isChosen ? null : emoji);
              }}
              style={[styles.choice, isChosen && styles.chosen]}
              pressedStyle={styles.chosen}
            >
              <Text variant="title2" maxFontSizeMultiplier={MAX_FONT_SCALE_TIGHT}>
                {emoji}
              </Text>
            </Press>
          );
        })}
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  pill: {
    position: 'absolute',
    flexDirection: 'row',
    padding: space[1],
    borderRadius: radius.full,
    backgroundColor: colors.card,
    ...elevation.float,
  },
  choice: {
    width: control.target,
    height: control.target,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radius.full,
  },
  chosen: { backgroundColor: colors.sunk },
});
