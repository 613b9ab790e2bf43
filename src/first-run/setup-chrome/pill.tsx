/*
 * Draws a wide button in one of two looks, white on ink or ink on white, and hands the same
 * foreground colour to the icon, the words and the spinner. While it loads, the spinner replaces
 * icon and words; the label still goes to Press, and the fixed height keeps the layout steady.
 */
import type { ReactNode } from 'react';
import { ActivityIndicator, StyleSheet } from 'react-native';
import { Press } from '@/ui/controls/press';
import { castShadow, INK, T, useStill, WHITE } from '../story-kit';
import { CHIP_EDGE } from './tokens';

type PillProps = {
  label: string;
  /**
   * A function, because the colour is settled only inside, from `ink`.
   */
  icon: (color: string) => ReactNode;
  /** The step that most will take. */
  ink?: boolean;
  loading?: boolean;
  disabled?: boolean;
  onPress: () => void;
};

/** A wide button at the foot of a page, with an icon before its words. */
export function Pill({ label, icon, ink = false, loading = false, disabled, onPress }: PillProps) {
  const still = useStill();
  const color = ink ? WHITE : INK;
  // With motion stilled, pressedStyle is false and the pill doesn't shrink under the finger.
  return (
    <Press
      label={label}
      busy={loading}
      disabled={disabled}
      onPress={onPress}
      style={[styles.pill, ink && styles.ink]}
      pressedStyle={!still && { transform: [{ scale: 0.98 }] }}
    >
      {loading ? (
        <ActivityIndicator color={color} />
      ) : (
        <>
          {icon(color)}
          <T size={16} line={21} weight="600" color={color} grows numberOfLines={1}>
            {label}
          </T>
        </>
      )}
    </Press>
  );
}

/**
 * The ink style comes second in the array, so its border and background win.
 */
const styles = StyleSheet.create({
  pill: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'center',
    gap: 8,
    height: 56,
    borderWidth: 1,
    borderColor: CHIP_EDGE,
    borderRadius: 999,
    backgroundColor: WHITE,
  },
  ink: { borderColor: INK, backgroundColor: INK, ...castShadow(0.2, 12, 8) },
});
