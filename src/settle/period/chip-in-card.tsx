/*
 * Lists who paid how much of a period. The balances go through `perPersonTotals` and `chipIns`,
 * and each resulting row of user id, cents and percentage becomes a `PressableRow`, in the order
 * `chipIns` gives. `who` turns the ids into names and faces, and the row decides by its `onPress`
 * whether it is a button or plain content.
 */
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import type { GroupBalances } from '@/core/groups/balances';
import { formatCents } from '@/money/money';
import { chipIns } from '@/money/percentages';
import { Avatar, colors, control, Money, pressedOpacity, space, Text, TightText } from '@/ui';
import { Press } from '@/ui/controls/press';
import { avatarOf, type SettlePeople } from '../people';
import { perPersonTotals } from '../totals';
import { RowDivider, SectionHead, SettleCard } from './cards';
import { NameAndAmount } from './name-and-amount';

/**
 * Also part of the divider's inset. `RowDivider` is placed from the row's outer edge, so the inset
 * adds the row's left padding (`space[4]`), this size and the gap (`space[3]`) to start level with
 * the name. Change the row's padding or gap and the inset has to follow.
 */
const FACE = 36;

type ChipInCardProps = {
  /**
   * Its `currency` is used for all amounts here; nothing is converted.
   */
  who: SettlePeople;
  balances: GroupBalances;
  /** Shows what this person paid for. */
  onOpen: (userId: string) => void;
};

/** Who paid how much of the period. */
export const ChipInCard = ({ who, balances, onOpen }: ChipInCardProps) => (
  <>
    <SectionHead label="Who chipped in" />
    <TightText>
      <SettleCard>
        {chipIns(perPersonTotals(balances)).map(({ userId, paidCents, percent }, index) => (
          <PressableRow
            key={userId}
            label={`${who.label(userId)} paid ${formatCents(paidCents, who.currency)}, ${percent}`}
            onPress={paidCents > 0 ? () => onOpen(userId) : undefined}
          >
            {index > 0 && <RowDivider inset={space[4] + FACE + space[3]} />}
            <Avatar {...avatarOf(who, userId)} size={FACE} />
            <NameAndAmount
              style={{ flex: 1 }}
              name={
                <View style={styles.person}>
                  <Text variant="bodyStrong" numberOfLines={1} style={{ flexShrink: 1 }}>
                    {who.label(userId)}
                  </Text>
                  <Text variant="caption" color={colors.textMuted} tabular>
                    {percent}
                  </Text>
                </View>
              }
              amount={
                <Money
                  cents={paidCents}
                  currency={who.currency}
                  animate
                  color={paidCents === 0 ? colors.textFaint : colors.text}
                />
              }
            />
          </PressableRow>
        ))}
      </SettleCard>
    </TightText>
  </>
);

/**
 * `label` speaks for the whole row, so it has to hold the name, the amount and the percentage that
 * the children show.
 */
type PressableRowProps = { label: string; onPress?: () => void; children: React.ReactNode };

/** Whoever paid nothing has nothing to show. */
function PressableRow({ label, onPress, children }: PressableRowProps) {
  // The card passes `onPress` only above zero cents: 1 cent makes a button, 0 ends up here. Both
  // branches use `styles.row`, so the rows line up.
  if (!onPress) {
    return (
      <View accessible aria-label={label} style={styles.row}>
        {children}
      </View>
    );
  }
  return (
    <Press
      label={`${label}. See what they paid for`}
      onPress={onPress}
      style={styles.row}
      pressedStyle={pressed}
    >
      {children}
    </Press>
  );
}

const pressed: StyleProp<ViewStyle> = { opacity: pressedOpacity };

/**
 * A minimum height, not a fixed one: `NameAndAmount` may wrap a long amount below the name, and
 * the row then grows.
 */
const styles = StyleSheet.create({
  row: {
    minHeight: control.row,
    flexDirection: 'row',
    alignItems: 'center',
    gap: space[3],
    paddingVertical: space[2],
    paddingHorizontal: space[4],
  },
  person: { flexDirection: 'row', alignItems: 'baseline', columnGap: space[2] },
});
