/*
 * Draws the card with a period's total and, below it, how many expenses and people it covers.
 * StampedCard reports the stamp's width through onStampWidth, the state keeps it, and the next
 * render pads the text by that much, so that a stamp and the words do not share the same space.
 */
import { useState } from 'react';
import { View } from 'react-native';
import { plural } from '@/money/text';
import { colors, Money, space, Text } from '@/ui';
import { isLongAmount } from '../long-amount';
import type { SettleStamp } from '../stamps/settle-stamp';
import { StampedCard } from '../stamps/stamped-card';

type TotalSpentProps = {
  totalCents: number;
  currency: string;
  /** How many. */
  expenses: number;
  people: number;
  stamp: SettleStamp | null;
};

/** What the period cost; its stamp lands here, beside the words. */
export function TotalSpent({ totalCents, currency, expenses, people, stamp }: TotalSpentProps) {
  // Until a width is reported this is 0, and a stamped card pads by space[3] alone. Without a
  // stamp the value is ignored.
  const [stampWidth, setStampWidth] = useState(0);
  return (
    <StampedCard
      stamp={stamp}
      wide={isLongAmount(totalCents, currency)}
      onStampWidth={setStampWidth}
      style={{ marginTop: space[5] }}
    >
      <View style={{ padding: space[4], paddingRight: stamp ? stampWidth + space[3] : space[4] }}>
        <Text variant="micro" color={colors.textMuted}>
          Total spent
        </Text>
        <Money
          cents={totalCents}
          currency={currency}
          variant="display"
          animate
          numberOfLines={1}
          adjustsFontSizeToFit
          style={{ marginTop: 2 }}
        />
        <Text variant="caption" color={colors.textMuted} style={{ marginTop: 2 }}>
          {plural(expenses, 'expense')} · {plural(people, 'person', 'people')}
        </Text>
      </View>
    </StampedCard>
  );
}
