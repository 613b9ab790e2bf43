import type { ReactNode } from 'react';
import { Pressable, View } from 'react-native';
import type { ActivityItem, ActivityTone } from '@/money/activity-item';
import { nameLines, useLargeLetters } from '../../base/font-scale';
import { Row } from '../../base/row';
import { avatarSize, colors, isAndroid, pressedOpacity, rowRipple, space } from '../../base/tokens';
import { spaceKey } from '../../controls/space-key';
import { Money } from '../../text/money';
import { Text } from '../../text/text';
import { Badge, ExpenseTile, type Surface, TILE_HEIGHT, TILE_WIDTH } from './expense-tile';
import { Meta } from './meta';
import { SelectMark } from './select-mark';
import { ExpenseDivider } from './separators';

export type ActivityItemRowProps = {
  item: ActivityItem;
  onPress?: () => void;
  onLongPress?: () => void;
  /** As the item says, when absent. */
  dimmed?: boolean;
  /** The row is one to choose from. */
  selecting?: boolean;
  selected?: boolean;
  /** The colour behind the row. */
  ground?: string;
  surface?: Surface;
  /** How many lines a long title may take. */
  lines?: number;
};

const DIMMED_OPACITY = 0.55;

const TONE_COLORS: Readonly<Record<ActivityTone, string>> = {
  plain: colors.text,
  positive: colors.positive,
  negative: colors.negative,
  muted: colors.textMuted,
};

/** One row of money. */
export function ActivityItemRow(props: ActivityItemRowProps) {
  const { item, onPress, onLongPress, dimmed = item.dimmed, selecting = false, selected = false } = props;
  const content = item.style === 'expense' ? <ExpenseContent {...props} /> : <CompactContent {...props} />;
  const opacity = dimmed ? DIMMED_OPACITY : 1;
  // A row with a text of its own is spoken as one; the parts of any other speak for themselves.
  const speech = { accessible: !!item.a11yLabel, 'aria-label': item.a11yLabel };

  if (!onPress && !onLongPress) {
    return (
      <View {...speech} role={item.a11yLabel ? 'group' : undefined} style={{ opacity }}>
        {content}
      </View>
    );
  }
  const role = selecting ? 'checkbox' : onPress ? 'button' : 'group';
  return (
    <Pressable
      {...speech}
      {...spaceKey(role, { onPress })}
      role={role}
      aria-checked={selecting ? selected : undefined}
      onPress={onPress}
      onLongPress={onLongPress}
      android_ripple={rowRipple}
      style={({ pressed }) => ({ opacity: pressed && !isAndroid ? opacity * pressedOpacity : opacity })}
    >
      {content}
    </Pressable>
  );
}

/** A row with the line above it that its item asks for. */
export function ActivityItemCell({ dividers = true, ...row }: ActivityItemRowProps & { dividers?: boolean }) {
  return (
    <>
      {dividers && row.item.separator && <ExpenseDivider />}
      <ActivityItemRow {...row} />
    </>
  );
}

/** Category and payer, then a title over one line of text. */
function ExpenseContent({ item, selecting, selected = false, ground, surface, lines }: ActivityItemRowProps) {
  const amountBelow = useLargeLetters();
  return (
    <Row style={{ gap: space[3], paddingVertical: space[3] }}>
      {selecting ? (
        <View
          style={{ width: TILE_WIDTH, height: TILE_HEIGHT, alignItems: 'center', justifyContent: 'center' }}
        >
          <SelectMark selected={selected} />
        </View>
      ) : (
        <ExpenseTile badge={item.badge} avatar={item.avatar} ground={ground} surface={surface} />
      )}
      <Middle gap={2}>
        <Text variant="title3" numberOfLines={nameLines(lines)}>
          {item.title}
        </Text>
        <Text variant="caption" color={colors.textMuted} numberOfLines={nameLines(lines)}>
          {item.meta.map((meta) => meta.text).join(' · ')}
        </Text>
        {amountBelow && <Amount item={item} />}
      </Middle>
      {!amountBelow && <Amount item={item} />}
    </Row>
  );
}

/** A badge, then title and amount over a line of chips. */
function CompactContent({
  item,
  selecting,
  selected = false,
  surface = 'ground',
  lines,
}: ActivityItemRowProps) {
  const amountBelow = useLargeLetters();
  return (
    <Row style={{ gap: space[3], paddingVertical: space[4] }}>
      {/* In a list its words stand as far in as those of the expenses around it. */}
      <View
        style={surface === 'ground' && { width: TILE_WIDTH, paddingLeft: (TILE_HEIGHT - avatarSize.md) / 2 }}
      >
        {selecting ? (
          <SelectMark selected={selected} />
        ) : (
          <Badge badge={item.badge} size={avatarSize.md} surface={surface} />
        )}
      </View>
      <Middle gap={space[1]}>
        <Row style={{ alignItems: 'baseline', gap: space[3] }}>
          <Text variant="title3" numberOfLines={nameLines(lines)} style={{ flex: 1 }}>
            {item.title}
          </Text>
          {!amountBelow && <Amount item={item} />}
        </Row>
        {amountBelow && <Amount item={item} />}
        <Row style={{ flexWrap: 'wrap', columnGap: space[3] }}>
          {item.meta.map(
            ({ icon, label, text }, index) =>
              icon && (
                // The first fact names people; the short ones after it are of no use when cut.
                <Meta key={label} icon={icon} label={label} givesWay={index === 0}>
                  {text}
                </Meta>
              ),
          )}
        </Row>
      </Middle>
    </Row>
  );
}

function Middle({ gap, children }: { gap: number; children: ReactNode }) {
  return <View style={{ flex: 1, minWidth: 0, gap }}>{children}</View>;
}

function Amount({ item: { amount } }: Pick<ActivityItemRowProps, 'item'>) {
  return (
    <Money
      cents={amount.cents}
      currency={amount.currency}
      signed={amount.signed}
      variant="bodyStrong"
      color={TONE_COLORS[amount.tone ?? 'plain']}
      numberOfLines={1}
      adjustsFontSizeToFit
    />
  );
}
