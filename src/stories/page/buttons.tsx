/*
 * Holds the buttons for the foot of a story page: a filled main button with an icon, a quiet one
 * below it, and the column that stacks them. Both buttons pass their title to Press as its label
 * too, so what is announced matches what is written.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { INK, MUTED, T, WHITE } from '@/first-run/story-kit';
import { alpha } from '@/ui/base/palette';
import { Press } from '@/ui/controls/press';
import { Icon, type IconName } from '@/ui/icons/icon';

/** The ways on, one above the other. */
export const ButtonColumn = ({ children }: { children: ReactNode }) => (
  <View style={{ gap: 6 }}>{children}</View>
);

type QuietButtonProps = { title: string; icon?: ReactNode; onPress: () => void };

/** The lesser way on, under the main button. */
export const QuietButton = ({ title, icon, onPress }: QuietButtonProps) => (
  <Press label={title} onPress={onPress} style={styles.quiet} pressedStyle={{ opacity: 0.5 }}>
    {icon}
    <T size={15} line={20} weight="500" color={MUTED} grows>
      {title}
    </T>
  </Press>
);

type IconCtaProps = { title: string; icon: IconName; onPress: () => void };

/** The main button with an icon in place of the arrow. */
export const IconCta = ({ title, icon, onPress }: IconCtaProps) => (
  <Press label={title} onPress={onPress} style={styles.pill} pressedStyle={{ transform: [{ scale: 0.98 }] }}>
    <Icon name={icon} size={18} color={WHITE} />
    <T size={16} line={21} weight="600" color={WHITE} grows style={{ flexShrink: 1 }}>
      {title}
    </T>
  </Press>
);

/**
 * The const assertion keeps 'row' and 'center' as literal types; widened to string, they wouldn't
 * fit the style types once spread below.
 */
const row = { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: 8 } as const;

/**
 * Heights are minimums, so a title that wraps or is set in larger text makes the button taller
 * instead of being cut off.
 */
const styles = StyleSheet.create({
  quiet: { ...row, minHeight: 44 },
  pill: {
    ...row,
    minHeight: 56,
    paddingVertical: 6,
    paddingHorizontal: 20,
    borderRadius: 999,
    backgroundColor: INK,
    boxShadow: `0 8px 12px ${alpha(INK, 0.2)}`,
  },
});
