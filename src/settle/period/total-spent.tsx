import { formatMoney, toDollars } from '@/money/money';
import { plural } from '@/money/text';
import { colors, Money, space, Text } from '@/ui';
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

/** Letters of a full-size figure that has the card to itself up to the stamp. */
const ROOM_BESIDE_STAMP = 8;

/** What the period cost; its stamp lands here. */
export const TotalSpent = ({ totalCents, currency, expenses, people, stamp }: TotalSpentProps) => (
  <StampedCard stamp={stamp} style={{ marginTop: space[5], padding: space[4] }}>
    <Text variant="micro" color={colors.textMuted}>
      Total spent
    </Text>
    <Money
      cents={totalCents}
      currency={currency}
      variant={
        stamp && formatMoney(toDollars(totalCents), currency).length > ROOM_BESIDE_STAMP
          ? 'title1'
          : 'display'
      }
      animate
      numberOfLines={1}
      adjustsFontSizeToFit
      style={{ marginTop: 2 }}
    />
    <Text variant="caption" color={colors.textMuted} style={{ marginTop: 2 }}>
      {plural(expenses, 'expense')} · {plural(people, 'person', 'people')}
    </Text>
  </StampedCard>
);
