/*
 * Draws a receipt model as a strip of paper between two torn edges. Names, labels and amounts come
 * ready from the model, so nothing is added up or rounded here. The print screen shows the paper
 * as it is, while the share card draws it at the same width and shrinks the whole with a
 * transform, which keeps the line breaks alike in both.
 */
import { Image, View } from 'react-native';
import { colors, DashedRule, elevation, Money, Row, radius, space, Text } from '@/ui';
import { useLargeLetters } from '@/ui/base/font-scale';
import { Barcode } from './barcode';
import { ReceiptEdge } from './receipt-edge';
import type { ReceiptModel } from './receipt-model';

/**
 * The share card divides by this width to get its scale, so it has to stay the width at which the
 * paper is drawn there.
 */
export const RECEIPT_WIDTH = 318;

/**
 * The bundler resolves `require` at build time, so the path must be a literal. The share card's
 * brand line uses the same image.
 */
export const MARK = require('../../../assets/icon.png');

/** As wide as the paper, so that a long word breaks. */
const wrapped = { alignSelf: 'stretch', textAlign: 'center' } as const;

/**
 * `width` sets the outer box and both edges. The barcode keeps its fixed 200, so a narrower paper
 * must still have room for that between its side paddings.
 */
type ReceiptPaperProps = { model: ReceiptModel; currency: string; width?: number };

/** A receipt on till-roll paper. */
export function ReceiptPaper({ model, currency, width = RECEIPT_WIDTH }: ReceiptPaperProps) {
  // The body and the edge strips each paint the card colour themselves: a background on the outer
  // view would fill the notches.
  return (
    <View style={[{ width }, elevation.float]}>
      <ReceiptEdge width={width} top />
      <View
        style={{
          paddingTop: space[3],
          paddingHorizontal: space[6],
          paddingBottom: space[4],
          backgroundColor: colors.card,
        }}
      >
        <View style={{ alignItems: 'center', marginBottom: space[4] }}>
          <Image source={MARK} style={{ width: 48, height: 48, marginBottom: 6, borderRadius: radius.sm }} />
          <Text variant="micro" role="heading">
            {model.heading}
          </Text>
          <Text variant="caption" color={colors.textMuted}>
            {model.dateLine}
          </Text>
        </View>
        <Rule />
        <View style={{ alignItems: 'center', paddingVertical: space[4] }}>
          <Text variant="bodyStrong" style={wrapped}>
            {model.title}
          </Text>
          <Text variant="caption" color={colors.textMuted} style={wrapped}>
            {model.subtitle}
          </Text>
          <Money
            dollars={model.amount}
            currency={currency}
            variant="display"
            numberOfLines={1}
            adjustsFontSizeToFit
            style={{ marginTop: space[2] }}
          />
        </View>
        <Rule />
        <People model={model} currency={currency} />
        <Rule />
        <Row style={{ justifyContent: 'space-between', gap: space[3], paddingVertical: space[3] }}>
          <Text variant="micro">Total</Text>
          <Money
            dollars={model.amount}
            currency={currency}
            variant="title2"
            numberOfLines={1}
            adjustsFontSizeToFit
            style={{ flexShrink: 1 }}
          />
        </Row>
        <Rule />
        <View style={{ alignItems: 'center', gap: space[2], paddingTop: space[4] }}>
          <Barcode id={model.id} width={200} height={36} />
          <Text variant="micro" color={colors.textMuted}>
            {model.code}
          </Text>
        </View>
      </View>
      <ReceiptEdge width={width} top={false} />
    </View>
  );
}

/**
 * Prints a row for each line of the model, then the number left off by the cap. Seven people
 * capped at six give six rows and "and 1 more"; an uncapped model has `more` at 0 and no such row.
 */
function People({ model: { splitLabel, lines, more }, currency }: Omit<ReceiptPaperProps, 'width'>) {
  // Undefined lifts the limit, so that at large letter sizes a name wraps instead of being cut
  // short. Otherwise it keeps to one line and shrinks to leave room for the amount.
  const nameLines = useLargeLetters() ? undefined : 1;
  return (
    <View style={{ paddingVertical: space[3] }}>
      <Text variant="micro" color={colors.textMuted} style={{ marginBottom: space[1] }}>
        {splitLabel}
      </Text>
      {lines.map(({ id, name, amount }) => (
        <Row key={id} style={{ justifyContent: 'space-between', gap: space[3], paddingVertical: 3 }}>
          <Text color={colors.textMuted} numberOfLines={nameLines} style={{ flexShrink: 1 }}>
            {name}
          </Text>
          <Money dollars={amount} currency={currency} variant="bodyStrong" />
        </Row>
      ))}
      {more > 0 && (
        <Text color={colors.textMuted} style={{ paddingVertical: 3 }}>
          and {more} more
        </Text>
      )}
    </View>
  );
}

/** Reaches across the whole paper. */
const Rule = () => (
  <DashedRule color={colors.borderStrong} thickness={1.5} style={{ marginHorizontal: -space[6] }} />
);
