/*
 * Lays out the main panel of an expense: its title and amount, a list of facts, and a line for
 * each person's share with the reasons behind it. MainCard gives the same loaded detail to Head,
 * Facts and Shares, which each pick out what they need and don't depend on one another. The only
 * state is in Why, which remembers for each share whether its long explanation is open. Amounts
 * here are passed to Money as dollars, not cents.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { categoryInfo } from '@/money/categories';
import { fullDayOnPhone, prettyDate, shortDateOnPhone } from '@/money/dates';
import { matchMerchant } from '@/money/merchants';
import { momentOf, timeLabel } from '@/money/purchase-moment';
import { splitBetween } from '@/money/split-modes';
import { owesOf, owesTitle } from '@/money/split-words';
import { CardDivider, colors, iconSize, Money, pressedOpacity, Row, space, Text } from '@/ui';
import { nameLines, useLargeLetters } from '@/ui/base/font-scale';
import { Press } from '@/ui/controls/press';
import { Icon, type IconName } from '@/ui/icons/icon';
import { FaceAvatar } from '@/ui/people';
import { billingPeriod } from './days-home';
import type { ExpenseDetail } from './expense-data';
import { Panel } from './panel';
import { historyTime, startOf } from './times';
import type { LoadedExpense } from './use-expense-detail';
import { whyShare } from './why-share';

/** What was bought, by whom, and what everybody owes for it. */
export function MainCard({ detail }: { detail: LoadedExpense }) {
  return (
    <Panel>
      <Head detail={detail} />
      <CardDivider />
      <Facts detail={detail} />
      <CardDivider />
      <Shares detail={detail} />
    </Panel>
  );
}

function Head({ detail: { expense, group, people } }: { detail: LoadedExpense }) {
  // A recognised merchant's label is preferred, and the vendor as it was entered is the fallback.
  // With neither, the line under the title is left out.
  const merchant = matchMerchant(expense.vendor, expense.description)?.label ?? expense.vendor;
  return (
    <Row style={{ flexWrap: 'wrap', gap: space[3] }}>
      <FaceAvatar face={people.faceOf(expense.paid_by)} size="md" nameOnLongPress />
      {/* A large amount moves to a line of its own before the title breaks within its words. */}
      <View style={{ flex: 1, minWidth: '44%' }}>
        <Text variant="title3" accessibilityRole="header">
          {expense.description}
        </Text>
        {merchant && (
          <Text variant="caption" color={colors.textMuted}>
            {merchant}
          </Text>
        )}
      </View>
      <Money
        dollars={expense.amount}
        currency={group.currency}
        variant="title2"
        numberOfLines={1}
        adjustsFontSizeToFit
        style={{ flexShrink: 1, marginLeft: 'auto' }}
      />
    </Row>
  );
}

/**
 * Some rows are conditional. Outside a trip the category is listed even when none is set, with
 * whatever categoryInfo gives for that; on a trip it appears only when the expense has one. The
 * billing period shows only if billingPeriod finds one.
 */
function Facts({ detail: { expense, people, isTrip } }: { detail: LoadedExpense }) {
  const category = categoryInfo(expense.category, isTrip ? 'trip' : 'house');
  const period = billingPeriod(expense);
  const { created_at: loggedAt } = expense;
  return (
    <View style={{ gap: space[2] }}>
      <Fact label="Date" value={dateText(expense)} />
      <Fact
        label="Logged"
        value={`${shortDateOnPhone(loggedAt)} · ${historyTime(loggedAt)} by ${people.inSentence(expense.created_by)}`}
      />
      <Fact label="Paid by" value={people.labelOf(expense.paid_by)} />
      {(expense.category || !isTrip) && <Fact label="Category" value={category.label} icon={category.icon} />}
      <Fact label="Split" value={splitBetween(expense.split_mode, expense.expense_splits.length)} />
      {period && (
        <Fact label="Billing period" value={`${prettyDate(period.start)} – ${prettyDate(period.end)}`} />
      )}
    </View>
  );
}

function Fact({ label, value, icon }: { label: string; value: string; icon?: IconName }) {
  /** Beside the label there is then no room for a long word. */
  const largeLetters = useLargeLetters();
  // With large letters the value may drop below its label. The automatic left margin keeps it at
  // the right edge in either layout.
  return (
    <View style={[styles.fact, largeLetters && { flexWrap: 'wrap' }]}>
      <Text variant="bodyStrong">{label}</Text>
      <Row style={{ flexShrink: 1, gap: space[1], marginLeft: 'auto' }}>
        {icon && <Icon name={icon} size={iconSize.sm} color={colors.textMuted} />}
        <Text variant="caption" style={{ flexShrink: 1, textAlign: 'right' }}>
          {value}
        </Text>
      </Row>
    </View>
  );
}

/**
 * Draws one row for each recorded split, in the order in which the expense holds them.
 */
function Shares({ detail: { expense, group, people } }: { detail: LoadedExpense }) {
  const { viewerId, faceOf, firstNameOf } = people;
  const { paid_by: payer, settlement_id: settled } = expense;
  return (
    <View style={{ gap: space[3] }}>
      {expense.expense_splits.map(({ user_id: userId, amount }) => {
        // An empty text means that there is nothing to explain; the title is then set in the
        // lighter caption style and no reasons follow.
        const why = whyShare(expense, userId, { viewerId, currency: group.currency });
        // Marks money that is still due to the viewer, which is what the positive colour stands
        // for. Once the expense belongs to a settlement, the amount returns to the ordinary text
        // colour.
        const owesViewer = !settled && owesOf(userId, payer, viewerId) === 'owes-me';
        return (
          <Row key={userId} style={{ flexWrap: 'wrap', columnGap: space[3] }}>
            <FaceAvatar face={faceOf(userId)} size="xs" />
            <View style={{ flex: 1, minWidth: '44%' }}>
              <Text variant={why ? 'bodyStrong' : 'caption'}>
                {owesTitle(userId, payer, viewerId, firstNameOf)}
              </Text>
              {why !== '' && <Why text={why} />}
            </View>
            <Money
              dollars={amount}
              currency={group.currency}
              variant="caption"
              color={owesViewer ? colors.positive : colors.text}
              style={{ marginLeft: 'auto' }}
            />
          </Row>
        );
      })}
    </View>
  );
}

/** About as many letters as two lines of a small phone hold. */
const SHORT = 80;

/** The reasons for a share. Of many only the first show until they are pressed. */
function Why({ text }: { text: string }) {
  // Each share has its own Why, so opening one explanation leaves the others as they are.
  const [open, setOpen] = useState(false);
  // The test counts characters and doesn't measure the drawn text: 80 are still short, 81 are
  // long. Short reasons are never cut, however many lines they need.
  const isLong = text.length > SHORT;
  const reasons = (
    <Text
      variant="caption"
      color={colors.textMuted}
      numberOfLines={isLong && !open ? nameLines(2) : undefined}
    >
      {text}
    </Text>
  );
  // Short reasons are returned as plain text, so nothing looks pressable without having more to
  // show. For long ones the label carries the full text, which lets a screen reader read all of it
  // even while the lines are cut.
  if (!isLong) return reasons;
  return (
    <Press
      label={text}
      aria-expanded={open}
      onPress={() => setOpen(!open)}
      reach={{ vertical: 4 }}
      pressedStyle={{ opacity: pressedOpacity }}
    >
      {reasons}
    </Press>
  );
}

/**
 * The day comes from expense_date, and a time is added only when momentOf finds one for that day
 * and purchase timestamp. Without it the date stands alone, with no dangling separator.
 */
function dateText({ expense_date: day, purchased_at }: ExpenseDetail): string {
  const date = fullDayOnPhone(startOf(day));
  const { time } = momentOf(day, purchased_at);
  return time ? `${date} · ${timeLabel(time)}` : date;
}

const styles = StyleSheet.create({
  fact: { flexDirection: 'row', columnGap: space[4] },
});
