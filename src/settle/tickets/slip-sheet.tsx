/*
 * Draws the sheet about one payment and offers the steps that fit its state. The kind picks one
 * view, and the views here build a head from the other person's avatar and the sum, then a list of
 * options. Nothing is stored here: the open ticket, the running step and the handlers all come in
 * as props. A press hands the ticket to a handler, while onKind swaps the view with the sheet
 * still open. Once busy is set, its own row shows progress and the other steps are blocked until
 * the handler's owner clears it.
 */
import { View } from 'react-native';
import { formatCents } from '@/money/money';
import { payerSaidPaid, type TransferTicket } from '@/money/transfer-tickets';
import { whenLabel } from '@/money/when-label';
import { Avatar, colors, radius, Sheet, space, Text } from '@/ui';
import { avatarOf, type SettlePeople } from '../people';
import { PayPart } from './pay-part';
import {
  Options,
  type SheetOption,
  type SheetStep,
  type SlipHandlers,
  SlipHead,
  SolidButton,
  type TicketStep,
} from './slip-parts';
import { isWrittenOff } from './status-line';

/** "payer" and "part" are for whoever pays; the others ask the receiver about what the payer said. */
export type SlipSheetKind = 'payer' | 'part' | 'check' | 'received' | 'iou' | 'gone';

/**
 * Passed through the sheet to the chosen view unchanged, so whatever a view needs beyond its
 * ticket has to be added here.
 */
type BodyProps = {
  who: SettlePeople;
  /** The days of the period on show. */
  period: string;
  /** That of the person on the other side; undefined until it is known. */
  payId: string | null | undefined;
  /** Whether the payment can become an IOU, or the IOU can be undone. */
  iou: 'loading' | 'possible' | 'blocked';
  /**
   * The step being written, or null when none is. One value is enough because a running step
   * blocks the others, and it also keeps the sheet from being dismissed halfway.
   */
  busy: SheetStep | null;
  handlers: SlipHandlers;
  /**
   * Changes the view without closing the sheet; the payer's view and the part payment use it to go
   * forth and back.
   */
  onKind: (kind: SlipSheetKind) => void;
};

/**
 * Kind and ticket come as one value, so an open sheet has both and null alone means closed.
 */
export type SlipSheetProps = BodyProps & {
  open: { kind: SlipSheetKind; ticket: TransferTicket } | null;
  onClose: () => void;
};

/** What can be done about one payment, beyond marking it paid or received. */
export function SlipSheet({ open, onClose, ...body }: SlipSheetProps) {
  // The sheet itself is rendered even when closed, with only its body left out, so that visible
  // can turn from true to false on a mounted component.
  return (
    <Sheet
      visible={open !== null}
      onClose={onClose}
      dismissible={!body.busy}
      label={open?.kind === 'part' ? 'Pay part now' : 'Payment'}
    >
      {open && <SlipSheetBody kind={open.kind} ticket={open.ticket} {...body} />}
    </Sheet>
  );
}

type ViewProps = BodyProps & { ticket: TransferTicket };

/**
 * There is no default view: a new kind needs its own case here as well as a way to be chosen when
 * a ticket is opened.
 */
function SlipSheetBody({ kind, ...view }: ViewProps & { kind: SlipSheetKind }) {
  switch (kind) {
    // Going back leads to the payer's view, the one place that offers this kind.
    case 'part':
      return <PayPart {...view} onBack={() => view.onKind('payer')} />;
    case 'check':
      return <CheckView {...view} />;
    case 'iou':
      return <OwedIouView {...view} />;
    case 'received':
      return <ReceivedView {...view} />;
    case 'gone':
      return <GoneView {...view} />;
    case 'payer':
      return <PayerView {...view} />;
  }
}

/** The payer says paid: has it arrived? */
function CheckView({ ticket, who, busy, handlers }: ViewProps) {
  // The other person is the payer here, also when the viewer marks the payment on behalf of its
  // receiver.
  const name = who.name(ticket.other);
  // The first option has no onPress, as it is advice and not a step. The PayID row is for the
  // receiver alone: for somebody who tidies up another's payment, their own PayID has no bearing
  // on it.
  return (
    <>
      <Head
        ticket={ticket}
        who={who}
        title="Not in your account yet?"
        subtitle={`${name} paid ${moneyOf(who, ticket.cents)} · ${whenLabel(ticket.transfer.paid_at)}`}
      />
      <View
        style={{
          marginTop: space[4],
          padding: space[4],
          borderRadius: radius.md,
          backgroundColor: colors.sunk,
        }}
      >
        <Text>
          Bank transfers can take up to a day to show up. If it still hasn’t landed, pick what to do.
        </Text>
      </View>
      <Options
        options={[
          {
            icon: 'chatbubbles-outline',
            title: `Check with ${name}`,
            subtitle: 'Message them or ask in person',
          },
          ticket.role === 'get' && {
            icon: 'key-outline',
            title: 'Check your PayID',
            subtitle: 'Make sure they sent it to the right one',
            chevron: true,
            onPress: handlers.checkPayId,
          },
          {
            icon: 'close-circle-outline',
            title: 'Mark as not paid',
            subtitle: `Back to unpaid, and ${name} is told`,
            negative: true,
            busy: busy === 'not-paid',
            // Takes the whole ticket and not just its transfer, since the message afterwards names
            // the other person.
            onPress: () => handlers.notPaid(ticket),
          },
        ]}
        blocked={busy !== null}
      />
      <SolidButton
        label="It’s arrived"
        icon="checkmark"
        fill={colors.positive}
        ink={colors.onInk}
        busy={busy === 'arrived'}
        blocked={busy !== null}
        onPress={() => handlers.arrived(ticket)}
        style={{ marginTop: space[5] }}
      />
    </>
  );
}

/** The payer has left, and the money may never come. */
function GoneView({ ticket, who, busy, handlers }: ViewProps) {
  const name = who.name(ticket.other);
  return (
    <>
      <Head
        ticket={ticket}
        who={who}
        title={`${name} has left`}
        subtitle={`${moneyOf(who, ticket.cents)} not paid yet`}
      />
      <Options
        options={[
          {
            ...(isWrittenOff(who.currency)
              ? {
                  icon: 'close-circle-outline',
                  title: 'It won’t come',
                  subtitle: 'It stays not paid, and the settle-up is done with it',
                }
              : {
                  icon: 'book-outline',
                  title: 'Move it to your ledger',
                  subtitle: `${name} owes it to you there, and the settle-up is done with it`,
                }),
            busy: busy === 'ledger',
            // Both wordings lead to this one handler and to the same busy step. With AUD the row
            // reads "Move it to your ledger", with NZD "It won’t come"; a change to the step
            // therefore touches both.
            onPress: () => handlers.toLedger(ticket),
          },
        ]}
        blocked={busy !== null}
      />
    </>
  );
}

/**
 * A row that explains why there is nothing to undo or refuse, hence no onPress. Both sides of an
 * IOU use it when the IOU is blocked, and a departure is named as the reason if the other person
 * is no longer a member.
 */
const staysInLedger = (who: SettlePeople, other: string): SheetOption => ({
  icon: 'book-outline',
  title: 'In your ledger',
  subtitle: who.member(other)
    ? 'This IOU stays there'
    : `${who.name(other)} has left, so this IOU stays there`,
});

/**
 * The receiver's side of an IOU. Until the answer about blockers is in, refusing is shown but
 * disabled; if it is blocked, the ledger row takes its place and the title says "put off" instead
 * of "owes you", as the sum may no longer be what is owed.
 */
function OwedIouView({ ticket, who, iou, busy, handlers }: ViewProps) {
  return (
    <>
      <Head
        ticket={ticket}
        who={who}
        title={`${who.name(ticket.other)} ${iou === 'blocked' ? 'put off' : 'owes you'} ${moneyOf(who, ticket.cents)}`}
        subtitle={movedOn(ticket)}
      />
      <Options
        options={[
          iou === 'blocked'
            ? staysInLedger(who, ticket.other)
            : {
                icon: 'close-circle-outline',
                title: 'Not okay with an IOU',
                subtitle: 'Back to pay now',
                negative: true,
                disabled: iou === 'loading',
                busy: busy === 'refuse',
                onPress: () => handlers.refuseIou(ticket),
              },
        ]}
        blocked={busy !== null}
      />
    </>
  );
}

/**
 * Taking back a receipt. The handler is the same whether or not the payer had said paid; that only
 * decides if the row promises that they are told.
 */
function ReceivedView({ ticket, who, busy, handlers }: ViewProps) {
  const name = who.name(ticket.other);
  // A receiver reads "Ben paid you $84.30"; whoever tidies up for Ada reads "Ben paid Ada $84.30".
  const receiver = ticket.role === 'get' ? 'you' : who.name(ticket.transfer.to_user);
  // An empty label drops the separator too, leaving a plain "Got it".
  const when = whenLabel(ticket.transfer.received_at);
  return (
    <>
      <Head
        ticket={ticket}
        who={who}
        title={`${name} paid ${receiver} ${moneyOf(who, ticket.cents)}`}
        subtitle={when ? `Got it · ${when}` : 'Got it'}
      />
      <Options
        options={[
          {
            icon: 'close-circle-outline',
            title: 'Mark as not paid',
            subtitle: payerSaidPaid(ticket) ? `Back to unpaid, and ${name} is told` : 'Back to unpaid',
            negative: true,
            busy: busy === 'not-received',
            onPress: () => handlers.notReceived(ticket),
          },
        ]}
        blocked={busy !== null}
      />
    </>
  );
}

/**
 * The payer's side in every state: the PayID row comes first, followed by the steps that the state
 * and the IOU answer allow.
 */
function PayerView({ ticket, who, period, payId, iou, busy, handlers, onKind }: ViewProps) {
  const name = who.name(ticket.other);
  // Keyed by the ticket's state. One without an entry, such as received, falls back to the words
  // for pending.
  const heads: Record<string, { title: string; subtitle: string }> = {
    paid: { title: `You paid ${name} ${moneyOf(who, ticket.cents)}`, subtitle: period },
    // What is owed by now, the ledger tells.
    iou: {
      title: `${iou === 'blocked' ? 'You put off' : `You owe ${name}`} ${moneyOf(who, ticket.cents)}`,
      subtitle: movedOn(ticket),
    },
    pending: { title: `You owe ${name} ${moneyOf(who, ticket.cents)}`, subtitle: period },
  };
  // That of somebody who has left is hidden once nothing waits to be paid.
  const mayHavePayId = ticket.state === 'pending' || Boolean(payId) || who.member(ticket.other);
  // A PayID of null is known to be missing and the row says so; undefined is not known yet, so the
  // row keeps its usual words. Both leave it disabled, as there is nothing to copy.
  const copyPayId: SheetOption | false = mayHavePayId && {
    icon: 'copy-outline',
    title: 'Copy PayID',
    subtitle: payId === null ? `${name} hasn’t added a PayID yet` : 'Paste it into your bank app',
    disabled: !payId,
    onPress: () => handlers.copyPayId(ticket),
  };
  // Shared by undoing a payment and undoing an IOU. Both report the busy step "undo", which is
  // unambiguous because a ticket is in one state and gets at most one of these rows.
  const undo = (title: string, subtitle: string, step: TicketStep): SheetOption => ({
    icon: 'arrow-undo',
    title,
    subtitle,
    busy: busy === 'undo',
    onPress: () => step(ticket),
  });

  // Filled by state. A pending payment whose IOU is blocked adds nothing, which leaves the PayID
  // row alone.
  const others: SheetOption[] = [];
  if (ticket.state === 'paid') {
    others.push(undo('Undo paid', 'Back to not paid yet', handlers.undoPaid));
  } else if (ticket.state === 'iou') {
    // The spread comes first so that disabled is added to the finished undo row; it holds until
    // the blockers are known.
    others.push(
      iou === 'blocked'
        ? staysInLedger(who, ticket.other)
        : { ...undo('Undo IOU', 'Back to pay now', handlers.undoIou), disabled: iou === 'loading' },
    );
  } else if (iou !== 'blocked') {
    // Both rows end in an IOU, so they wait for the same answer and vanish together if it is
    // blocked. A part has to be more than nothing and less than the whole: 1 cent can't be split,
    // while 2 cents can, as 1 now and 1 later.
    others.push(
      {
        icon: 'time-outline',
        title: 'Pay later',
        subtitle: 'Turn it into an IOU for later',
        disabled: iou === 'loading',
        busy: busy === 'later',
        onPress: () => handlers.payLater(ticket),
      },
      {
        icon: 'cash-outline',
        title: 'Pay part now',
        subtitle: 'The rest becomes an IOU',
        chevron: true,
        disabled: iou === 'loading' || ticket.cents < 2,
        // Nothing is written yet: this only opens the view where the amount is chosen, for the
        // same ticket.
        onPress: () => onKind('part'),
      },
    );
  }
  return (
    <>
      <Head ticket={ticket} who={who} {...(heads[ticket.state] ?? heads.pending!)} />
      <Options options={[copyPayId, ...others]} blocked={busy !== null} />
    </>
  );
}

type HeadProps = Pick<ViewProps, 'ticket' | 'who'> & { title: string; subtitle: string };

const Head = ({ ticket, who, title, subtitle }: HeadProps) => (
  <SlipHead face={<Avatar {...avatarOf(who, ticket.other)} size={48} />} title={title} subtitle={subtitle} />
);

/**
 * Sums are whole cents until they are shown: 4215 in AUD becomes $42.15.
 */
const moneyOf = ({ currency }: SettlePeople, cents: number) => formatCents(cents, currency);

const movedOn = ({ transfer }: TransferTicket) => `IOU · moved ${whenLabel(transfer.iou_at)}`;
