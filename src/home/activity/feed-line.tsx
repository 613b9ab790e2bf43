import { router } from 'expo-router';
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import type { ExpenseItemContext } from '@/money/activity-item';
import type { FeedRow } from '@/money/expense-sort';
import { colors, DashedRule, iconSize, PAGE_PAD, pressedOpacity, Row, rowRipple, space, Text } from '@/ui';
import { useLargeLetters } from '@/ui/base/font-scale';
import { Press } from '@/ui/controls/press';
import { Icon } from '@/ui/icons/icon';
import { ExpenseFeedCell } from '@/ui/lists/feed';
import type { FeedItem } from './feed-items';

type Choosing = {
  context: ExpenseItemContext;
  /** Null while nothing is being selected. */
  selectedIds: ReadonlySet<string> | null;
  barredIds: ReadonlySet<string>;
  onSelect: (id: string) => void;
  onStartSelecting: (id: string) => void;
};

type FeedLineProps = Choosing & { item: FeedItem; onToggleSettled: (open: boolean) => void };

const openExpense = (id: string) => router.push(`/expense-view/${id}`);

/** One line of the feed; only open expenses can be selected. */
export function FeedLine({ item, onToggleSettled, ...choosing }: FeedLineProps) {
  if (item.kind === 'settled-toggle') {
    const { label, money, open } = item;
    return <SettledToggle label={label} money={money} open={open} onPress={() => onToggleSettled(!open)} />;
  }
  return <ExpenseLine {...item.row} settled={item.settled} {...choosing} />;
}

const ExpenseLine = memo(function ExpenseLine({
  expense,
  separator,
  settled,
  context,
  selectedIds,
  barredIds,
  onSelect,
  onStartSelecting,
}: Choosing & FeedRow & { settled: boolean }) {
  const selecting = !settled && selectedIds !== null;
  return (
    <View style={{ backgroundColor: colors.sunk, paddingHorizontal: PAGE_PAD }}>
      <ExpenseFeedCell
        {...context}
        row={{ expense, separator }}
        ground={colors.sunk}
        onPress={selecting ? onSelect : openExpense}
        onLongPress={settled || selecting ? undefined : onStartSelecting}
        selection={selecting ? { selectedIds, unselectableIds: barredIds } : undefined}
      />
    </View>
  );
});

type SettledToggleProps = { label: string; money: string; open: boolean; onPress: () => void };

function SettledToggle({ label, money, open, onPress }: SettledToggleProps) {
  /** The money then stands below. */
  const largeLetters = useLargeLetters();
  return (
    <View style={{ backgroundColor: colors.sunk, paddingHorizontal: PAGE_PAD, paddingTop: space[4] }}>
      <DashedRule color={colors.borderStrong} />
      <Press
        label={`${label} · ${money}`}
        aria-expanded={open}
        onPress={onPress}
        ripple={rowRipple}
        pressedStyle={{ opacity: pressedOpacity }}
      >
        <Row style={[styles.toggle, largeLetters && { flexWrap: 'wrap' }]}>
          <Icon name="checkmark-done" size={iconSize.sm} color={colors.positive} />
          <Text
            variant="micro"
            color={colors.textMuted}
            style={[{ flex: 1 }, largeLetters && { minWidth: '80%' }]}
          >
            {/* A line breaks before the number of expenses, not around it. */}
            {label.replace(/ · (\d+) (?=\w+$)/, '\u00A0· $1\u00A0')}
          </Text>
          {/* On its own it is never cut, which would make it another amount. */}
          <Text variant="micro" style={{ marginLeft: 'auto' }}>
            {money}
          </Text>
          <Icon name={open ? 'chevron-up' : 'chevron-down'} size={iconSize.sm} color={colors.textMuted} />
        </Row>
      </Press>
    </View>
  );
}

const styles = StyleSheet.create({
  toggle: { gap: space[2], paddingVertical: space[4] },
});
