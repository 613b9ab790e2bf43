/*
 * Lists what a period cost by category, each row with its amount and a bar drawn relative to the
 * first row. The rows come from perCategoryTotals on each render, so nothing is stored here.
 * Pressing a row hands its category key to onOpen, and the press in the section head calls
 * onOpenAll.
 */
import { StyleSheet, View } from 'react-native';
import type { ExpenseRecord } from '@/core/records';
import { categoryInfo, type GroupType } from '@/money/categories';
import { formatCents } from '@/money/money';
import { plural } from '@/money/text';
import { colors, Money, pressedOpacity, radius, space, Text, TightText } from '@/ui';
import { Press } from '@/ui/controls/press';
import { Icon } from '@/ui/icons/icon';
import { perCategoryTotals } from '../totals';
import { SectionHead, SettleCard } from './cards';
import { NameAndAmount } from './name-and-amount';

type WhereItWentProps = {
  expenses: readonly ExpenseRecord[];
  groupType: GroupType;
  currency: string;
  /** Shows the expenses of a category. */
  onOpen: (category: string) => void;
  onOpenAll: () => void;
};

/** What the period's money was spent on. */
export function WhereItWent({ expenses, groupType, currency, onOpen, onOpenAll }: WhereItWentProps) {
  // The keys are those of the totals, not always what an expense stores: in a house, an expense
  // without a category is counted under 'other'. onOpen gets this key, so whoever filters by it
  // has to group in the same way.
  const rows = perCategoryTotals(expenses, groupType);
  // Without rows the section head goes too. This also guarantees that rows[0] exists below.
  if (rows.length === 0) return null;
  // The bars rely on the largest total coming first. With a top of 5000, a row of 1250 cents is
  // 25% wide, and one of 50 cents gets 2% instead of 1% so that it stays visible. The 1 keeps the
  // division sound when the first total is zero or negative.
  const top = Math.max(1, rows[0]!.cents);
  // Counts expenses, not rows, and serves as both the visible text and the press's label.
  const all = `All ${plural(expenses.length, 'expense')}`;
  return (
    <>
      <SectionHead
        label="Where it went"
        right={
          <Press label={all} onPress={onOpenAll} reach={14} pressedStyle={{ opacity: pressedOpacity }}>
            <Text variant="caption" color={colors.textFaint}>
              {all}
            </Text>
          </Press>
        }
      />
      <TightText>
        <SettleCard style={{ borderRadius: 18 }}>
          {rows.map(({ category, cents }, index) => {
            const { label, icon } = categoryInfo(category, groupType);
            return (
              <Press
                key={category}
                label={`${label}, ${formatCents(cents, currency)}. Show expenses`}
                onPress={() => onOpen(category)}
                style={styles.row}
                pressedStyle={{ opacity: pressedOpacity }}
              >
                {index > 0 && <View style={styles.hairline} />}
                <View style={styles.disc}>
                  <Icon name={icon} size={16} color={colors.text} />
                </View>
                <View style={{ flex: 1 }}>
                  <NameAndAmount
                    name={
                      <Text variant="bodyStrong" numberOfLines={2}>
                        {label}
                      </Text>
                    }
                    amount={<Money cents={cents} currency={currency} />}
                  />
                  <View style={styles.track}>
                    <View
                      style={[styles.bar, { width: `${Math.max(2, (Math.max(0, cents) / top) * 100)}%` }]}
                    />
                  </View>
                </View>
                <Icon name="chevron-forward" size={14} color={colors.textMuted} />
              </Press>
            );
          })}
        </SettleCard>
      </TightText>
    </>
  );
}

/**
 * The hairline is positioned absolutely, so it takes no part in the row's flex layout or its gap.
 * The bar's percentage is measured against the track that holds it.
 */
const styles = StyleSheet.create({
  row: {
    minHeight: 58,
    flexDirection: 'row',
    alignItems: 'center',
    gap: space[3],
    paddingVertical: 10,
    paddingHorizontal: space[4],
    // The card's corners would cut off a focus ring around the row.
    outlineOffset: -2,
  },
  hairline: {
    position: 'absolute',
    top: 0,
    left: space[4],
    right: space[4],
    height: StyleSheet.hairlineWidth,
    backgroundColor: colors.hairline,
  },
  disc: {
    width: 32,
    height: 32,
    borderRadius: radius.full,
    backgroundColor: colors.sunk,
    alignItems: 'center',
    justifyContent: 'center',
  },
  track: { height: 4, marginTop: 5, borderRadius: radius.full, backgroundColor: colors.sunk },
  bar: { height: 4, borderRadius: radius.full, backgroundColor: colors.text },
});
