/*
 * Lays out a centred column of label, money figure, chip, delta and action. Hero decides only
 * whether the text goes inside TightText; HeroContent places the rows and passes the amount's
 * props on to Figure, which fills in the defaults and renders Money. With a block the rows take
 * their heights and gaps from it, so they stand at fixed lines; without one the column grows with
 * its content.
 */
import type { ReactNode } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { TightText } from '../base/font-scale';
import { colors, type MoneyVariant, radius, space } from '../base/tokens';
import { Money } from '../text/money';
import { Text } from '../text/text';
import type { HeroBlock } from './hero-block';

export type HeroProps = {
  cents?: number;
  /** The amount in currency units; wins over `cents`. */
  dollars?: number;
  currency?: string;
  label?: string;
  labelColor?: string;
  /** Colour of the figure. */
  color?: string;
  variant?: MoneyVariant;
  /** Counts the figure to a new amount. */
  animate?: boolean;
  signed?: boolean;
  /** The label as a heading, and no figure. */
  figureless?: boolean;
  /** Fixed lines, as `TAB_HERO` has them. */
  block?: HeroBlock;
  /** A short summary; only a block has a place for it. */
  chip?: string;
  /**
   * A missing tone looks the same as 'neutral'.
   */
  delta?: { text: string; tone?: 'positive' | 'negative' | 'neutral' };
  action?: ReactNode;
  /**
   * Applied last, so it overrides the hero's own height or padding.
   */
  style?: StyleProp<ViewStyle>;
};

/** The money figure at the head of a screen. */
export function Hero(props: HeroProps) {
  // The lines of a block can't grow with the font-size setting.
  return props.block ? (
    <TightText>
      <HeroContent {...props} />
    </TightText>
  ) : (
    <HeroContent {...props} />
  );
}

/**
 * What isn't named here gathers in `figure` and reaches Figure untouched, so a new prop for the
 * amount must also be added to FigureProps.
 */
function HeroContent({ label, figureless = false, block, chip, delta, action, style, ...figure }: HeroProps) {
  // A block gets its chip row even without a chip, so the column keeps its height: in TAB_HERO,
  // figureTop, figureHeight, chipGap and chipHeight add up to exactly `height`.
  return (
    <View
      style={[
        { alignItems: 'center' },
        block ? { height: block.height, alignSelf: 'stretch' } : { paddingVertical: space[7] },
        style,
      ]}
    >
      {figureless ? (
        <Text variant="title2" accessibilityRole="header" style={{ textAlign: 'center' }}>
          {label}
        </Text>
      ) : (
        <Figure {...figure} label={label} block={block} />
      )}
      {block && (
        <View
          style={{
            height: block.chipHeight,
            marginTop: block.chipGap,
            alignSelf: 'stretch',
            alignItems: 'center',
            justifyContent: 'center',
          }}
        >
          {chip && <HeroChip text={chip} />}
        </View>
      )}
      {delta && (
        <Text
          variant="caption"
          color={deltaColor(delta.tone)}
          style={{ marginTop: space[2], textAlign: 'center' }}
        >
          {delta.text}
        </Text>
      )}
      {action && <View style={{ marginTop: space[5] }}>{action}</View>}
    </View>
  );
}

type FigureProps = Pick<
  HeroProps,
  | 'cents'
  | 'dollars'
  | 'currency'
  | 'label'
  | 'labelColor'
  | 'color'
  | 'variant'
  | 'animate'
  | 'signed'
  | 'block'
>;

/**
 * The defaults also apply when a caller of Hero passes these props as undefined. `label` and
 * `block` are taken out so that they don't reach Money.
 */
function Figure({
  label,
  labelColor = colors.textMuted,
  block,
  variant = 'display',
  animate = true,
  ...amount
}: FigureProps) {
  const money = { ...amount, variant, animate };
  // In a block the figure keeps its top edge with or without a label. TAB_HERO's figureTop is the
  // label's line height plus labelGap, so a missing label is made up for by the larger margin. The
  // figure there stays on one line and may shrink to 0.6 of its size, since its row can't grow;
  // outside a block it has no such limit.
  return (
    <>
      {label && (
        <Text variant="micro" color={labelColor} style={{ textAlign: 'center' }}>
          {label}
        </Text>
      )}
      {block ? (
        <View
          style={{
            height: block.figureHeight,
            marginTop: label ? block.labelGap : block.figureTop,
            alignSelf: 'stretch',
            justifyContent: 'center',
          }}
        >
          <Money
            {...money}
            numberOfLines={1}
            adjustsFontSizeToFit
            minimumFontScale={0.6}
            style={{ alignSelf: 'stretch', textAlign: 'center' }}
          />
        </View>
      ) : (
        <Money {...money} style={{ marginTop: space[2], textAlign: 'center' }} />
      )}
    </>
  );
}

/**
 * The pill is as wide as its text up to the full row, beyond which the single line is cut short.
 */
function HeroChip({ text }: { text: string }) {
  return (
    <View
      style={{
        maxWidth: '100%',
        paddingVertical: space[2],
        paddingHorizontal: space[4],
        borderRadius: radius.full,
        backgroundColor: colors.sunk,
      }}
    >
      <Text variant="caption" color={colors.textMuted} numberOfLines={1} style={{ textAlign: 'center' }}>
        {text}
      </Text>
    </View>
  );
}

function deltaColor(tone: NonNullable<HeroProps['delta']>['tone']): string {
  if (tone === 'positive') return colors.positive;
  return tone === 'negative' ? colors.negative : colors.textMuted;
}
