/*
 * Explains a bill that was split by days at home: the period, the price of one day, then each
 * sharer's days and share. The figures come from homeDays in one call, and this component only
 * formats them in the group's currency. The closing line spells out the division, so a reader can
 * redo it by hand.
 */
import { View } from 'react-native';
import { shortDateOnPhone } from '@/money/dates';
import { formatMoney } from '@/money/money';
import { plural } from '@/money/text';
import { CardDivider, colors, iconSize, Money, Row, space, Text } from '@/ui';
import { Icon } from '@/ui/icons/icon';
import { FaceAvatar } from '@/ui/people';
import { type BillingPeriod, homeDays } from './days-home';
import { Panel } from './panel';
import { startOf } from './times';
import type { LoadedExpense } from './use-expense-detail';

/** The sum behind a bill that is split by days at home. */
export function DaysSection({ detail, period }: { detail: LoadedExpense; period: BillingPeriod }) {
  const { expense, group, people, presence } = detail;
  // With an amount of 100, a period of 10 days, Ada home for 10 and Ben for 6, personDays is 16
  // and perDay is 6.25, which makes 62.50 and 37.50. The amounts listed below are the stored
  // splits, not perDay times days, so rounding can make them differ slightly. If nobody was home,
  // perDay is 0 rather than a division by zero.
  const { periodDays, people: sharers, personDays, perDay } = homeDays(expense, period, presence);
  const money = (amount: number) => formatMoney(amount, group.currency);
  // The period's dates are stored as text, so they pass through startOf before they are formatted.
  const day = (text: string) => shortDateOnPhone(startOf(text));
  return (
    <Panel>
      <Row style={{ gap: space[2], marginBottom: space[2] }}>
        <Icon name="bulb-outline" size={iconSize.md} color={colors.text} />
        <Text variant="title3" accessibilityRole="header">
          Why these shares
        </Text>
      </Row>
      <Text variant="caption" color={colors.textMuted}>
        {`This bill covers the ${plural(periodDays, 'day')} from ${day(period.start)} to ${day(period.end)}. `}
        {"It's split by how many of those days each person was home, using the trips logged in Days home — "}
        {`${money(perDay)} for every day someone was here.`}
      </Text>
      <CardDivider />
      <View style={{ gap: space[3] }}>
        {sharers.map(({ userId, amount, home, away }) => (
          <Row key={userId} style={{ gap: space[3] }}>
            <FaceAvatar face={people.faceOf(userId)} size="xs" />
            <View style={{ flex: 1 }}>
              <Text variant="bodyStrong">{people.labelOf(userId)}</Text>
              <Text variant="caption" color={away > 0 ? colors.navy : colors.textMuted}>
                {`${home} of ${plural(periodDays, 'day')} home${away > 0 ? ` · ${away} away` : ''}`}
              </Text>
            </View>
            <Money dollars={amount} currency={group.currency} />
          </Row>
        ))}
      </View>
      <CardDivider />
      <Text variant="caption" color={colors.textFaint}>
        {`${money(expense.amount)} ÷ ${plural(personDays, 'person-day')}, then × each person's days home.`}
      </Text>
    </Panel>
  );
}
