import { MAX_FONT_SCALE_TIGHT, useFontScaleCap } from '../base/font-scale';
import { colors, type TextVariant, tabular as tabularFigures, textVariants } from '../base/tokens';
import { PlatformText, type PlatformTextProps } from './platform-text';

export type TextProps = PlatformTextProps & {
  variant?: TextVariant;
  color?: string;
  /** Figures of equal width. */
  tabular?: boolean;
};

/** Every text of the app: a style of the type scale, its colour, and a cap on the phone's font-size setting. */
export function Text({ variant = 'body', color = colors.text, tabular = false, style, ...props }: TextProps) {
  const cap = useFontScaleCap();
  return (
    <PlatformText
      maxFontSizeMultiplier={variant === 'display' ? MAX_FONT_SCALE_TIGHT : cap}
      {...props}
      style={[textVariants[variant], tabular && tabularFigures, { color }, style]}
    />
  );
}
