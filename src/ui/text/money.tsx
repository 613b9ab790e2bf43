import { type ReactNode, useContext } from 'react';
import { toDollars } from '@/money/money';
import { MAX_FONT_SCALE_TIGHT, useFontScaleCap } from '../base/font-scale';
import {
  bodyMedium,
  colors,
  duration,
  type MoneyVariant,
  money,
  RowValueContext,
  tabular,
} from '../base/tokens';
import { useCountUp } from '../base/use-count-up';
import { moneyText } from './money-text';
import { PlatformText, type PlatformTextProps } from './platform-text';

type MoneyProps = Omit<PlatformTextProps, 'children'> & {
  cents?: number;
  /** The amount in currency units; wins over `cents`. */
  dollars?: number;
  currency?: string;
  variant?: MoneyVariant;
  color?: string;
  /** Shows "+" for positive amounts too. */
  signed?: boolean;
  /** Draws the sign and the symbol faint. */
  faintSymbol?: boolean;
  /** Counts up to a changed amount. */
  animate?: boolean;
};

/** An amount as a figure. */
export function Money({
  cents,
  dollars,
  currency,
  variant,
  color = colors.text,
  signed = false,
  faintSymbol = false,
  animate = false,
  style,
  ...props
}: MoneyProps) {
  const amount = dollars ?? toDollars(cents ?? 0);
  const shown = useCountUp(amount, animate ? duration.base : 0);
  const inRow = useContext(RowValueContext);
  const cap = useFontScaleCap();

  const { text, point } = moneyText(shown, currency, signed);
  const symbolEnd = faintSymbol ? Math.max(0, text.search(/[0-9]/)) : 0;
  const faintCents =
    (variant === 'display' || variant === 'title1' || variant === 'title2') &&
    point > 0 &&
    (amount !== 0 || faintSymbol);
  const centsStart = faintCents ? point + 1 : text.length;
  const look = variant ? money[variant] : inRow ? [bodyMedium, tabular] : money.bodyStrong;

  return (
    <PlatformText
      maxFontSizeMultiplier={variant === 'display' || variant === 'title1' ? MAX_FONT_SCALE_TIGHT : cap}
      {...(inRow && oneLine)}
      {...props}
      style={[look, { color }, style]}
    >
      {symbolEnd > 0 && <Faint>{text.slice(0, symbolEnd)}</Faint>}
      {text.slice(symbolEnd, centsStart)}
      {centsStart < text.length && <Faint>{text.slice(centsStart)}</Faint>}
    </PlatformText>
  );
}

// An amount broken over two lines reads as two amounts, and one cut short as another amount.
const oneLine = { numberOfLines: 1, adjustsFontSizeToFit: true, minimumFontScale: 0.4 };

function Faint({ children }: { children: ReactNode }) {
  return <PlatformText style={{ color: colors.textFaint }}>{children}</PlatformText>;
}
