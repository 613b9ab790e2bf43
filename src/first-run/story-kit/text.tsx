import { formatMoney } from '@/money/money';
import { fonts, MAX_FONT_SCALE, tabular } from '@/ui';
import { bold } from '@/ui/base/tokens';
import { PlatformText, type PlatformTextProps } from '@/ui/text/platform-text';
import { FAINT, INK } from './tokens';

const FONTS = {
  400: { fontFamily: fonts.regular, fontWeight: '400' },
  500: { fontFamily: fonts.medium, fontWeight: '500' },
  600: { fontFamily: fonts.semibold, fontWeight: '600' },
  700: bold,
} as const;

type Weight = `${keyof typeof FONTS}`;

type TProps = PlatformTextProps & {
  size: number;
  line?: number;
  weight?: Weight;
  color?: string;
  /** Letter spacing. */
  track?: number;
  /** Follows the phone's font-size setting; text inside a drawing of fixed size must not. */
  grows?: boolean;
};

/** Text of the stories and the first-run screens. */
export function T({
  size,
  line = Math.round(size * 1.3),
  weight = '400',
  color = INK,
  track = 0,
  grows = false,
  style,
  ...props
}: TProps) {
  const look = {
    ...FONTS[weight],
    fontSize: size,
    lineHeight: line,
    letterSpacing: track,
    color,
  };
  return (
    <PlatformText
      allowFontScaling={grows}
      maxFontSizeMultiplier={MAX_FONT_SCALE}
      {...props}
      style={[look, tabular, style]}
    />
  );
}

type MoneyFigureProps = Pick<TProps, 'size' | 'line' | 'weight' | 'color' | 'track'> & {
  cents: number;
  /** What steps back: the digits after the point, these with the point, or nothing. */
  faint?: 'cents' | 'dot' | 'none';
  faintColor?: string;
};

export function MoneyFigure({
  cents,
  faint = 'cents',
  faintColor = FAINT,
  weight = '700',
  ...look
}: MoneyFigureProps) {
  const text = formatMoney(Math.round(cents) / 100);
  const point = text.lastIndexOf('.');
  const cut = faint === 'none' || point < 0 ? text.length : faint === 'dot' ? point : point + 1;
  return (
    <T {...look} weight={weight}>
      {text.slice(0, cut)}
      {cut < text.length && (
        <T {...look} weight={weight} color={faintColor}>
          {text.slice(cut)}
        </T>
      )}
    </T>
  );
}
