import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { rowShape, rowTitle } from '@/money/ledger-rows';
import { formatCents } from '@/money/money';
import type { DirectLedgerRow } from '@/money/records';
import { colors, iconSize, Money, pressedOpacity, Row, radius, space, Text } from '@/ui';
import { nameLines, useLargeLetters } from '@/ui/base/font-scale';
import { Press } from '@/ui/controls/press';
import { Icon } from '@/ui/icons/icon';
import { type BubbleWords, bubbleWords, splitIcon } from './chat-lines';

export const BUBBLE_WIDTH = 280;
export const BUBBLE_MOST = '86%';

const TONES = {
  mine: { fill: colors.card, line: colors.hairline, tile: colors.sunk },
  theirs: { fill: colors.sunk, line: colors.border, tile: colors.card },
};

type LedgerBubbleProps = {
  row: DirectLedgerRow;
  friend: string;
  onPress: () => void;
  /** A small picture that proves a payment. */
  proof?: ReactNode;
};

/** An IOU, a payment or a split: the user's at the right, the friend's at the left. */
export function LedgerBubble({ row, friend, onPress, proof }: LedgerBubbleProps) {
  const words = bubbleWords(row);
  const isSplit = rowShape(row) === 'split';
  const amount = formatCents(words.cents);
  const label = isSplit
    ? `${rowTitle(row, friend)}, split. ${amount} ${words.verb}. ${words.detail}`
    : `${words.verb} ${amount}, ${words.detail}`;
  return (
    <Press
      label={label}
      onPress={onPress}
      style={[
        styles.bubble,
        { alignSelf: words.side === 'mine' ? 'flex-end' : 'flex-start' },
        { backgroundColor: TONES[words.side].fill },
        isSplit && { width: BUBBLE_WIDTH },
      ]}
      pressedStyle={{ opacity: pressedOpacity, transform: [{ scale: 0.98 }] }}
    >
      {isSplit ? <SplitParts row={row} words={words} /> : <MoneyParts words={words} proof={proof} />}
    </Press>
  );
}

function MoneyParts({ words, proof }: { words: BubbleWords; proof: ReactNode }) {
  /** Beside the amount there is then no room for what it was for. */
  const stacked = useLargeLetters();
  return (
    <View style={{ flexDirection: stacked ? 'column' : 'row' }}>
      <View style={[styles.cell, { alignItems: 'center', justifyContent: 'center' }]}>
        <Money
          cents={words.cents}
          variant="title3"
          signed={words.plus}
          color={words.plus ? colors.positive : colors.text}
        />
        <Text variant="caption" color={colors.textMuted} numberOfLines={nameLines()}>
          {words.verb}
        </Text>
      </View>
      <View style={{ minWidth: 1, minHeight: 1, backgroundColor: TONES[words.side].line }} />
      <Row style={[styles.cell, { flexShrink: 1, gap: space[2] }]}>
        <Text numberOfLines={nameLines(2)} style={{ flexShrink: 1 }}>
          {words.detail}
        </Text>
        {proof}
      </Row>
    </View>
  );
}

function SplitParts({ row, words }: { row: DirectLedgerRow; words: BubbleWords }) {
  /** With large letters, what has no room beside its neighbour stands below it. */
  const flexWrap = useLargeLetters() ? 'wrap' : 'nowrap';
  return (
    <Row style={[styles.cell, { gap: space[3] }]}>
      <View style={[styles.tile, { backgroundColor: TONES[words.side].tile }]}>
        <Icon name={splitIcon(row.split_description)} size={iconSize.md} color={colors.textMuted} />
      </View>
      <View style={{ flex: 1, minWidth: 0 }}>
        <Row style={{ flexWrap, alignItems: 'baseline', justifyContent: 'space-between', gap: space[2] }}>
          <Text variant="bodyStrong" numberOfLines={nameLines()} style={{ flexShrink: 1 }}>
            {row.split_description?.trim() || 'Split'}
          </Text>
          {row.split_total !== null && (
            <Money dollars={row.split_total} variant="caption" color={colors.textMuted} />
          )}
        </Row>
        <Row style={{ flexWrap, alignItems: 'baseline', gap: space[1] }}>
          <Money cents={words.cents} variant="title3" />
          <Text
            variant="caption"
            color={colors.textMuted}
            numberOfLines={nameLines()}
            style={{ flexShrink: 1 }}
          >
            {words.verb}
          </Text>
        </Row>
      </View>
    </Row>
  );
}

const CARRIED = 'Carried over when the ledger was unlinked';

/** The balance with which a private ledger began. */
export function CarryNote({ row, onPress }: { row: DirectLedgerRow; onPress: () => void }) {
  return (
    <Press
      label={`${CARRIED}, ${formatCents(Math.abs(row.signed_cents))}`}
      onPress={onPress}
      style={styles.carry}
      pressedStyle={{ opacity: pressedOpacity }}
    >
      <Icon name="link-outline" size={iconSize.sm} color={colors.textMuted} />
      <Text variant="caption" color={colors.textMuted} style={{ flexShrink: 1 }}>
        {CARRIED}
      </Text>
      <Money cents={row.signed_cents} variant="caption" signed color={colors.textMuted} />
    </Press>
  );
}

const styles = StyleSheet.create({
  bubble: { maxWidth: BUBBLE_MOST, borderRadius: radius.md, overflow: 'hidden' },
  cell: { paddingHorizontal: space[4], paddingVertical: space[3] },
  tile: {
    width: iconSize.md + space[4],
    height: iconSize.md + space[4],
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radius.full,
  },
  carry: {
    alignSelf: 'center',
    flexDirection: 'row',
    alignItems: 'center',
    gap: space[2],
    maxWidth: '100%',
    paddingHorizontal: space[4],
    paddingVertical: space[1],
    borderRadius: radius.full,
    backgroundColor: colors.sunk,
  },
});
