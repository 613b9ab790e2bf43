/*
 * Shows payments that still wait as cards on Home, and lets the viewer mark or chase them there.
 * `unpaidGroups` picks one settle-up for each group; its card then looks up the group and its
 * people, lays the user's fresh marks over the records and has `unpaidCard` work out heading, sum
 * and rows. A row ends in buttons or a word, depending on whether the model gave it an action.
 * Taps go to the ticket actions, which are given the caller's `onMark` and `refresh`, so the
 * records themselves stay with the caller.
 */
import { type Href, router } from 'expo-router';
import { useMemo } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { myRole, useGroup } from '@/core/groups/use-group';
import type { SettlementRecord } from '@/core/records';
import { useSession } from '@/core/session/session-provider';
import { formatCents } from '@/money/money';
import { FORMER_HOUSEMATE, FORMER_TRAVELLER } from '@/money/person-labels';
import { settleUpHref } from '@/money/settle-up-iou';
import { withStatusMarks } from '@/money/transfer-tickets';
import {
  Avatar,
  Button,
  colors,
  iconSize,
  MAX_FONT_SCALE_TIGHT,
  Money,
  pressedOpacity,
  Row,
  radius,
  space,
  Text,
} from '@/ui';
import { FadeIn } from '@/ui/base/fade-in';
import { nameLines } from '@/ui/base/font-scale';
import { StepView } from '@/ui/base/step-view';
import { Press } from '@/ui/controls/press';
import { Icon, type IconName } from '@/ui/icons/icon';
import { useKnownMembers } from '../known-members';
import { avatarOf, mayTidy, type SettlePeople, settlePeople } from '../people';
import { aboutPayment } from '../tickets/about-payment';
import { ActionPill } from '../tickets/payment-pills';
import { putOffWord } from '../tickets/status-line';
import { useButtonsBelow } from '../tickets/use-buttons-below';
import { type TicketActions, useTicketMarks } from '../tickets/use-ticket-marks';
import {
  alsoUnpaid,
  type GroupUnpaid,
  type PaymentWord,
  type UnpaidRow,
  unpaidCard,
  unpaidGroups,
} from './unpaid-model';

type UnpaidCardsProps = CardProps & {
  /**
   * Order matters: with nothing marked and no open settle-up waiting, `unpaidGroups` shows the
   * last waiting one in this list.
   */
  settlements: readonly SettlementRecord[];
  /** Those in which the user has just marked a payment. */
  marked: readonly string[];
};

type CardProps = {
  /** Loads the settle-ups anew after each step. */
  refresh: () => Promise<void>;
  /**
   * The id has to come back in `marked`. Otherwise `unpaidGroups` drops the settle-up as soon as
   * its payments are all done, and the card goes before it can say PAID UP.
   */
  onMark: (settlementId: string) => void;
};

/** The payments of settle-ups for as long as one of them waits: a card for the house, and one for each trip. */
export function UnpaidCards({ settlements, marked, ...props }: UnpaidCardsProps) {
  const { house } = useSession();
  const groups = unpaidGroups(settlements, marked, house?.id);
  const payments = groups.flatMap(({ shown }) => shown.settlement_transfers ?? []);
  // Ids and amounts but no status, so marking a payment doesn't by itself change the step, while a
  // new payment, another amount or another settle-up on a card does. Payment "a" of 20 gives "a
  // 20". Sorting keeps the order of the records from counting as a change.
  const asked = payments.map(({ id, amount }) => `${id} ${amount}`).sort();
  if (!groups.length) return null;
  return (
    <StepView step={asked.join()} style={{ gap: space[4] }}>
      {groups.map((unpaid) => (
        <UnpaidCard key={unpaid.groupId} unpaid={unpaid} {...props} />
      ))}
    </StepView>
  );
}

function UnpaidCard({ unpaid, refresh, onMark }: CardProps & { unpaid: GroupUnpaid }) {
  const { groupId, shown, others } = unpaid;
  const { session, members: housemates } = useSession();
  const { group, isTrip, active, ...loaded } = useGroup(groupId);
  // Home calls each person the same on all its cards.
  const members = useKnownMembers(loaded.members, housemates);
  const me = session?.user.id ?? '';
  const currency = group?.currency ?? '';
  // The wording for people who have left depends on the kind of group, so `isTrip` belongs to the
  // dependencies.
  const who = useMemo(
    () => settlePeople(members, me, currency, isTrip ? FORMER_TRAVELLER : FORMER_HOUSEMATE),
    [members, me, currency, isTrip],
  );
  const { marks, actions } = useTicketMarks({ name: who.name, refresh, onMark });
  // Has to stay below the hooks, which must run in the same order on each render, also before the
  // group is there.
  if (!group) return null;

  const isAdmin = myRole({ active }, me) === 'admin';
  // The marks go in before anything is counted, so count, sum and words agree. With payments of
  // $45, $20 and $10 of which the $20 is done, the card says "2 payments left" and $55.00; once
  // none waits, "3 payments" and $75.00. Done payments keep their rows, and the largest comes
  // first.
  const { range, paidUp, count, cents, rows } = unpaidCard(withStatusMarks(shown, marks), me, {
    canTidy: (transfer) => mayTidy(transfer, who, isAdmin),
    // Says only whether the payer can be reminded at all. The model also asks that the payment is
    // pending and comes to the viewer.
    canNudge: (userId) => !who.placeholder(userId) && who.member(userId),
  });
  // A trip goes by its name, a house by the days of the period, or by "Last settle-up" when the
  // record has neither an end date nor a month.
  const title = isTrip ? group.name : range;
  const money = formatCents(cents, currency);
  // A payment put off as an IOU doesn't count as waiting, so a card can read PAID UP with an IOU
  // among its rows.
  const state = paidUp
    ? ({ words: 'PAID UP', icon: 'checkmark-circle-outline', ink: colors.positive } as const)
    : ({ words: 'WAITING ON PAYMENTS', icon: 'time-outline', ink: colors.accentInk } as const);
  const open = (settlementId: string) =>
    router.push(settleUpHref({ groupId, groupType: group.type, settlementId }) as Href);
  // Only the head opens the settle-up on the card. The rows lie outside it with buttons of their
  // own, and the lines at the bottom each open another settle-up.
  return (
    <FadeIn delay={40} style={styles.card}>
      <Press
        label={`Settle-up ${title}, ${paidUp ? 'paid up' : count}, ${money}. Opens Settle up.`}
        onPress={() => open(shown.id)}
        style={styles.head}
        pressedStyle={{ opacity: pressedOpacity }}
      >
        <Row style={{ gap: space[2] }}>
          <Icon name={state.icon} size={iconSize.sm} color={state.ink} />
          <Text variant="micro" color={state.ink} style={{ flex: 1 }}>
            {state.words}
          </Text>
          <Icon name="chevron-forward" size={iconSize.sm} color={colors.textFaint} />
        </Row>
        <Text variant="title3" numberOfLines={nameLines()} style={{ marginTop: space[1] }}>
          {title}
        </Text>
        <Text variant="caption" color={colors.textMuted} numberOfLines={nameLines()}>
          {count} · {money}
        </Text>
      </Press>
      {rows.map((row) => (
        <PaymentRow key={row.id} row={row} who={who} actions={actions} />
      ))}
      {alsoUnpaid(others, me, currency).map(({ settlementId, line }) => (
        <Button key={settlementId} title={line} variant="ghost" small onPress={() => open(settlementId)} />
      ))}
    </FadeIn>
  );
}

type PaymentRowProps = { row: UnpaidRow; who: SettlePeople; actions: TicketActions };

function PaymentRow({ row, who, actions }: PaymentRowProps) {
  const buttonsBelow = useButtonsBelow(row.cents, who.currency);
  // With the buttons below, the row may wrap, and the text's minimum of 60% pushes them onto a
  // second line if they don't fit beside it. Otherwise the minimum of 0 lets the text shrink to
  // make room.
  return (
    <View style={[styles.row, buttonsBelow && { flexWrap: 'wrap' }]}>
      <Avatar {...avatarOf(who, row.from)} size="sm" />
      <View style={{ flex: 1, minWidth: buttonsBelow ? '60%' : 0 }}>
        <Text variant="captionMedium" color={colors.textMuted} numberOfLines={nameLines(2)}>
          {who.label(row.from)} → {who.label(row.to)}
        </Text>
        <Money
          cents={row.cents}
          currency={who.currency}
          color={row.word === 'Waiting' ? colors.text : colors.textMuted}
          numberOfLines={1}
          adjustsFontSizeToFit
          minimumFontScale={0.4}
        />
      </View>
      <View style={styles.end}>
        <RowEnd row={row} who={who} actions={actions} />
      </View>
    </View>
  );
}

function RowEnd({ row: { id, from, word, action }, who, actions }: PaymentRowProps) {
  // The model gives no action once a payment has left pending, or when the viewer has no part in
  // it and may not tidy it. A marked payment thus swaps its button for a word.
  if (!action) return <StateWord word={word} currency={who.currency} />;
  const { kind, ticket, nudge } = action;
  if (kind === 'paid') {
    return (
      <ActionPill
        marks="paid"
        about={aboutPayment(ticket, who)}
        small
        onPress={() => actions.onPaid(ticket)}
      />
    );
  }
  // Whoever isn't the payer gets this button: the receiver, but also somebody who tidies a payment
  // between two others. The latter never sees the bell, as `nudge` needs the receiver's role.
  return (
    <>
      {nudge && (
        <Bell
          name={who.name(from)}
          sending={actions.nudging.has(id)}
          sent={actions.nudged.has(id)}
          onPress={() => actions.onNudge(ticket)}
        />
      )}
      <ActionPill
        marks="received"
        about={aboutPayment(ticket, who)}
        small
        onPress={() => actions.onGotIt(ticket)}
      />
    </>
  );
}

const DONE = { icon: 'checkmark-circle-outline', ink: colors.positive, fill: colors.positiveWash } as const;

/**
 * Leaving out only 'Waiting' makes the type checker ask for a look whenever a word is added to
 * `PaymentWord`.
 */
const WORD_LOOKS: Record<Exclude<PaymentWord, 'Waiting'>, { icon?: IconName; ink: string; fill: string }> = {
  Paid: DONE,
  'Got it': DONE,
  IOU: { icon: 'time-outline', ink: colors.textMuted, fill: colors.border },
  Done: { ink: colors.textMuted, fill: colors.border },
};

function StateWord({ word, currency }: { word: PaymentWord; currency: string }) {
  // Plain text without a pill. Returning here also narrows `word`, without which the lookup below
  // wouldn't type-check.
  if (word === 'Waiting') {
    return (
      <Text variant="captionMedium" color={colors.textMuted}>
        {word}
      </Text>
    );
  }
  const { icon, ink, fill } = WORD_LOOKS[word];
  // The pill has a fixed height, so the text's growth with the system font size is capped. An IOU
  // is worded by currency rather than shown as the model's word.
  return (
    <View style={[styles.word, { backgroundColor: fill }]}>
      {icon && <Icon name={icon} size={14} color={ink} />}
      <Text variant="captionMedium" color={ink} maxFontSizeMultiplier={MAX_FONT_SCALE_TIGHT}>
        {word === 'IOU' ? putOffWord(currency) : word}
      </Text>
    </View>
  );
}

type BellProps = { name: string; sending: boolean; sent: boolean; onPress: () => void };

/**
 * Sending wins over sent in both label and icon. Once sent, the bell stays disabled with a
 * checkmark, so it can't be pressed twice for the same payment while that mark lasts.
 */
const Bell = ({ name, sending, sent, onPress }: BellProps) => (
  <Press
    label={sent && !sending ? 'Reminder sent' : `Sends ${name} a reminder`}
    reach={6}
    busy={sending}
    disabled={sending || sent}
    onPress={onPress}
    style={styles.bell}
    pressedStyle={{ opacity: pressedOpacity }}
  >
    {sending ? (
      <ActivityIndicator size="small" color={colors.text} />
    ) : (
      <Icon name={sent ? 'checkmark' : 'notifications-outline'} size={iconSize.sm} color={colors.text} />
    )}
  </Press>
);

const styles = StyleSheet.create({
  card: {
    paddingBottom: space[2],
    borderWidth: 1,
    borderRadius: radius.md,
    borderColor: colors.border,
    backgroundColor: colors.card,
  },
  head: { padding: space[4], paddingBottom: space[2] },
  row: {
    minHeight: 48,
    flexDirection: 'row',
    alignItems: 'center',
    gap: space[3],
    paddingVertical: space[1],
    paddingHorizontal: space[4],
  },
  end: { flexDirection: 'row', alignItems: 'center', gap: space[3], marginLeft: 'auto' },
  word: {
    height: 24,
    flexDirection: 'row',
    alignItems: 'center',
    gap: space[1],
    paddingHorizontal: space[2],
    borderRadius: radius.full,
  },
  bell: {
    width: 32,
    height: 32,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radius.full,
    backgroundColor: colors.sunk,
  },
});
