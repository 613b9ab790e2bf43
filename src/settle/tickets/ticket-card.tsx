/*
 * Draws one payment as a row with the other person, the sum, any objection and two slots for
 * actions. The state decides first what fills the slots, then the viewer's role, then whether the
 * people involved are members or placeholders. Presses go to the callbacks in actions, which also
 * say what is held and which reminders are running or sent. The row keeps no record of its own, so
 * it changes when a new ticket or new actions arrive.
 */
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import type { TransferTicket } from '@/money/transfer-tickets';
import { Avatar, colors, control, Money, pressedOpacity, radius, space, Text } from '@/ui';
import { shortNameLines } from '@/ui/base/font-scale';
import { Press } from '@/ui/controls/press';
import { Icon, type IconName } from '@/ui/icons/icon';
import { DashedRule } from '../map/dashed-rule';
import { avatarOf, type SettlePeople } from '../people';
import { aboutPayment } from './about-payment';
import { ActionPill, StatePill } from './payment-pills';
import { objection, putOffWord } from './status-line';
import { useButtonsBelow } from './use-buttons-below';
import type { TicketActions } from './use-ticket-marks';

type TicketProps = { ticket: TransferTicket; who: SettlePeople; actions: TicketActions };

/** One payment as the viewer's ticket, with the one thing that they can do about it. */
export function TicketCard({ ticket, who, actions }: TicketProps) {
  const { other, role, state, transfer } = ticket;
  const objected = objection(ticket, who);
  const buttonsBelow = useButtonsBelow(ticket.cents, who.currency);
  // In the tidy role the viewer is neither side, so both are named, as in "Ben → Ada"; otherwise
  // the other person is enough.
  const name = role === 'tidy' ? `${who.name(other)} → ${who.name(transfer.to_user)}` : who.name(other);
  // In the wrapped layout the text claims at least 60% of the width, which pushes the actions to a
  // line of their own, and the dashed rule between them is dropped. Otherwise a minimum of 0 lets
  // a long name or sum shrink beside the buttons.
  return (
    <View style={[styles.ticket, buttonsBelow && styles.wrapped]}>
      <Avatar {...avatarOf(who, other)} size="md" ringColor={colors.card} />
      <View style={{ flex: 1, minWidth: buttonsBelow ? '60%' : 0 }}>
        <Text variant="captionMedium" color={colors.textMuted} numberOfLines={shortNameLines(name)}>
          {name}
        </Text>
        <Money
          cents={ticket.cents}
          currency={who.currency}
          variant="title3"
          color={state === 'received' ? colors.textMuted : role === 'get' ? colors.positive : colors.text}
          numberOfLines={1}
          adjustsFontSizeToFit
        />
        {objected && (
          <Text variant="caption" color={colors.negative}>
            {objected}
          </Text>
        )}
      </View>
      {!buttonsBelow && <DashedRule />}
      <View style={styles.actions}>
        <SlipActions ticket={ticket} who={who} actions={actions} />
      </View>
    </View>
  );
}

/** Two things side by side, so that the tickets of a list line up. */
function SlipActions({ ticket, who, actions }: TicketProps) {
  // The order of the checks matters: received, paid and iou return early, so the code below them
  // deals with payments that are still to be paid. Each branch fills both slots, with a gap where
  // there is no second button.
  const { role, state, other, transfer } = ticket;
  const about = aboutPayment(ticket, who);
  // Opens the sheet for this ticket. The sum and person are part of the label, as in "More about
  // $84.30 to Ada", so that equal icons in a list can be told apart by a screen reader.
  const more = (words = 'More about', icon: IconName = 'ellipsis-horizontal') => (
    <RoundButton
      icon={icon}
      label={`${words} ${about}`}
      held={actions.held}
      onPress={() => actions.onMore(ticket)}
    />
  );
  // As wide as a round button, which keeps the pills of neighbouring tickets in one column.
  const gap = <View style={styles.gap} />;
  // True for the receiver, and for a viewer who tidies up when the receiver is a placeholder and
  // so can't answer themselves.
  const forReceiver = role === 'get' || (role === 'tidy' && who.placeholder(transfer.to_user));

  if (state === 'received') {
    return (
      <>
        <StatePill label="Got it" icon="checkmark-circle-outline" tone="positive" />
        {forReceiver ? more() : gap}
      </>
    );
  }
  // The payer can take the mark back; the receiving side can say that nothing has arrived. A
  // viewer who tidies up for somebody else than a placeholder gets neither.
  if (state === 'paid') {
    return (
      <>
        <StatePill label="Paid" icon="checkmark-circle-outline" tone="positive" />
        {role === 'pay'
          ? more()
          : forReceiver
            ? more('Not in your account yet?', 'help-circle-outline')
            : gap}
      </>
    );
  }
  // The payer keeps the button even if the receiver has left. The receiver loses it once the payer
  // is gone, and a tidying viewer has none.
  if (state === 'iou') {
    return (
      <>
        <StatePill label={putOffWord(who.currency)} icon="time-outline" tone="iou" />
        {role === 'pay' || (role === 'get' && who.member(other)) ? more() : gap}
      </>
    );
  }
  if (role === 'pay') {
    return (
      <>
        <ActionPill marks="paid" about={about} held={actions.held} onPress={() => actions.onPaid(ticket)} />
        {more()}
      </>
    );
  }
  // Only the receiver reminds, and only a payer who is a member with more than a placeholder
  // behind them.
  const canRemind = role === 'get' && !who.placeholder(other) && who.member(other);
  // Can't be true together with canRemind, as one needs a member and the other a departed one. A
  // placeholder who is still a member matches neither and leaves a gap.
  const payerGone = role === 'get' && !who.member(other);
  // Looked up by transfer and not by person, so a reminder about one payment leaves the others of
  // the same payer open.
  const reminded = actions.nudged.has(transfer.id);
  return (
    <>
      <ActionPill
        marks="received"
        about={about}
        held={actions.held}
        onPress={() => actions.onGotIt(ticket)}
      />
      {canRemind ? (
        <RoundButton
          icon={reminded ? 'checkmark' : 'notifications-outline'}
          label={reminded ? 'Reminder sent' : `Sends ${who.name(other)} a reminder`}
          busy={actions.nudging.has(transfer.id)}
          disabled={reminded}
          held={actions.held}
          onPress={() => actions.onNudge(ticket)}
        />
      ) : payerGone ? (
        more(`${who.name(other)} has left:`)
      ) : (
        gap
      )}
    </>
  );
}

type RoundButtonProps = {
  icon: IconName;
  label: string;
  /**
   * Its call is under way: a spinner replaces the icon and presses are ignored.
   */
  busy?: boolean;
  /** Done already: the icon says so. */
  disabled?: boolean;
  /**
   * Nothing may be pressed for now, whatever the button does; it is dimmed to show that this is
   * not its own doing.
   */
  held: boolean;
  onPress: () => void;
};

/**
 * Busy, disabled and held all stop the press but look different: a spinner, a positive icon at
 * full strength, and a faded button.
 */
const RoundButton = ({ icon, label, busy = false, disabled = false, held, onPress }: RoundButtonProps) => (
  <Press
    label={label}
    reach={2}
    busy={busy}
    disabled={busy || disabled || held}
    onPress={onPress}
    style={[styles.round, held && styles.held]}
    pressedStyle={{ opacity: pressedOpacity }}
  >
    {busy ? (
      <ActivityIndicator size="small" color={colors.text} />
    ) : (
      <Icon name={icon} size={18} color={disabled ? colors.positive : colors.text} />
    )}
  </Press>
);

const styles = StyleSheet.create({
  ticket: {
    minHeight: 72,
    flexDirection: 'row',
    alignItems: 'center',
    gap: space[2],
    paddingVertical: space[1],
    paddingHorizontal: space[3],
    borderRadius: radius.md + 2,
    backgroundColor: colors.card,
  },
  wrapped: { flexWrap: 'wrap', paddingVertical: space[3] },
  actions: { flexDirection: 'row', alignItems: 'center', gap: space[2], marginLeft: 'auto' },
  round: {
    width: control.buttonSm,
    height: control.buttonSm,
    borderRadius: radius.full,
    backgroundColor: colors.sunk,
    alignItems: 'center',
    justifyContent: 'center',
  },
  held: { opacity: 0.4 },
  gap: { width: control.buttonSm },
});
