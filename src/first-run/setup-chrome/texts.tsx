/*
 * Draws the recurring words of the set-up screens: a heading, the muted line under it, a small
 * label and a plain text link. They render through `T` with `grows` set, and only the heading
 * limits how far the letters may be enlarged.
 */
import type { ReactNode } from 'react';
import type { StyleProp, TextStyle } from 'react-native';
import { useHeadingFocus } from '@/platform/heading-focus';
import { Press } from '@/ui/controls/press';
import { INK, MUTED, T } from '../story-kit';

type TextProps = { children: ReactNode; style?: StyleProp<TextStyle> };

/** Larger, a long word would break on a narrow phone. */
const HEADING_SCALE = 1.5;

/** What a step is called. */
export function Heading({ children }: Pick<TextProps, 'children'>) {
  const focus = useHeadingFocus();
  return (
    <T
      ref={focus}
      size={30}
      line={34}
      weight="700"
      track={-1.2}
      color={INK}
      grows
      maxFontSizeMultiplier={HEADING_SCALE}
      accessibilityRole="header"
    >
      {children}
    </T>
  );
}

/**
 * `style` comes after the default margin, so a caller can replace the 6 points above the line.
 */
export const Sub = ({ children, style }: TextProps) => (
  <T size={15} line={22} color={MUTED} grows style={[{ marginTop: 6 }, style]}>
    {children}
  </T>
);

/** Over a field, in capitals. */
export const FieldLabel = ({ children }: Pick<TextProps, 'children'>) => (
  <T size={11} line={14} weight="600" track={0.6} color={MUTED} grows>
    {children}
  </T>
);

/**
 * A disabled link stays in its place at 0.4 opacity, so nothing around it moves when it becomes
 * available.
 */
type QuietLinkProps = { title: string; onPress: () => void; disabled?: boolean };

/** A way on that doesn't press itself forward. */
export const QuietLink = ({ title, onPress, disabled = false }: QuietLinkProps) => (
  <Press
    label={title}
    reach={6}
    disabled={disabled}
    onPress={onPress}
    style={{ alignSelf: 'center', paddingVertical: 12, opacity: disabled ? 0.4 : 1 }}
    pressedStyle={{ opacity: 0.5 }}
  >
    <T size={14} line={20} weight="500" color={MUTED} grows>
      {title}
    </T>
  </Press>
);
