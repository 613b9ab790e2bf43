/*
 * Shows a locked-in period to one viewer. `myTickets` turns the transfers into that viewer's
 * tickets, which are split by role into paying, getting and marking for others. Every ticket gets
 * a card, but the figures in the section headings add up only those that still count. `planned`
 * goes separately to the picture of the whole group. Nothing is stored here: marks leave through
 * `actions`, and new props bring the result.
 */
import { type ReactNode, useMemo } from 'react';
import { View } from 'react-native';
import type { SettlementTransferRecord } from '@/core/records';
import { shortDate } from '@/money/dates';
import { formatCents } from '@/money/money';
import { PERIOD_KIND_LABEL } from '@/money/settle-labels';
import { plural } from '@/money/text';
import {
  type GetTotal,
  getTotal,
  myTickets,
  type PayTotal,
  payTotal,
  type TransferTicket,
} from '@/money/transfer-tickets';
import { Button, colors, Money, radius, space, Text } from '@/ui';
import { StepView } from '@/ui/base/step-view';
import { canDrawMap, mapTransfers } from '../map/map-order';
import { MoneyMap } from '../map/money-map';
import { ReceiverCards } from '../map/receiver-cards';
import type { SettlePeople } from '../people';
import type { SettleStamp } from '../stamps/settle-stamp';
import { isWrittenOff } from '../tickets/status-line';
import { TicketCard } from '../tickets/ticket-card';
import type { TicketActions } from '../tickets/use-ticket-marks';
import { SectionHead, SettleCard } from './cards';
import { PeriodPill, StatusPill } from './pills';
import { TotalSpent } from './total-spent';

export type SettledViewProps = {
  /** The days of the period. */
  title: string;
  /** Lets the user choose another period. */
  onTitlePress?: () => void;
  /** Null while it waits on payments. */
  closedOn: string | null;
  who: SettlePeople;
  isTrip: boolean;
  /**
   * What was spent in the period, not what is still to be paid; it appears in the total and again
   * in the heading of the group's payments.
   */
  totalCents: number;
  expenseCount: number;
  /** How many. */
  people: number;
  stamp: SettleStamp | null;
  /** In the order in which they show. */
  transfers: readonly SettlementTransferRecord[];
  /** Those of them that the picture of the whole group shows. */
  planned: readonly SettlementTransferRecord[];
  /** Whether the viewer may mark a payment between two others. */
  canTidy: (transfer: SettlementTransferRecord) => boolean;
  actions: TicketActions;
  onShare: () => void;
  children?: ReactNode;
};

/** A period that is locked in: what the viewer pays and gets, and the whole group's payments. */
export function SettledView({
  title,
  onTitlePress,
  closedOn,
  who,
  isTrip,
  totalCents,
  expenseCount,
  people,
  stamp,
  transfers,
  planned,
  canTidy,
  actions,
  onShare,
  children,
}: SettledViewProps) {
  // Built from all transfers, not just the planned ones, so that earlier payments keep their
  // cards. `canTidy` decides about payments between two others.
  const tickets = myTickets(transfers, who.me, canTidy);
  const withRole = (role: TransferTicket['role']) => tickets.filter((ticket) => ticket.role === role);
  const [pays, gets, tidies] = [withRole('pay'), withRole('get'), withRole('tidy')];
  // What was paid before the period was locked in anew is listed, but counts no more.
  const isPlanned = ({ transfer }: TransferTicket) => planned.includes(transfer);
  // Nor does what will not come.
  const counts = (ticket: TransferTicket) =>
    isPlanned(ticket) && !(ticket.state === 'iou' && isWrittenOff(who.currency));
  // `planned.includes` compares by identity, so `planned` has to hold the same objects as
  // `transfers`; equal copies would drop out of these lists. With 675 paid earlier and 5 planned,
  // both cards show under "You pay" but the heading says 5.
  const [duePays, dueGets] = [pays.filter(counts), gets.filter(counts)];
  // Once all of the new plan is in, what was paid before may still have to arrive.
  const earlierGets = gets.filter((ticket) => !isPlanned(ticket));
  // Also true for an empty list, so a viewer who gets nothing from the plan goes straight on to
  // the earlier payments.
  const allIn = dueGets.every(({ state }) => state === 'received');
  // While a planned 5 is pending, the heading shows 5 even if an earlier 675 is on its way. Once
  // the 5 is received, it switches to the earlier payments and shows 675 until that has arrived
  // too. Without earlier ones it stays with the plan, and if both lists are empty the heading says
  // that nothing is due.
  const comingGets = allIn && earlierGets.length > 0 ? earlierGets : dueGets;
  // The step is made of each ticket's id and cents, so it changes when a payment comes, goes or
  // changes its amount. A new status with the same cents leaves it as it was.
  const cards = (list: TransferTicket[]) => (
    <StepView
      step={list.map(({ transfer, cents }) => `${transfer.id} ${cents}`).join()}
      style={{ gap: space[2] }}
    >
      {list.map((ticket) => (
        <TicketCard key={ticket.transfer.id} ticket={ticket} who={who} actions={actions} />
      ))}
    </StepView>
  );

  // The section conditions look at all tickets and the figures at those that count, so a section
  // can list cards and still say "Nothing due now". The two quiet lines exclude each other: the
  // first needs transfers of which none is the viewer's to pay or get, and may stand above
  // payments to mark for others; the second replaces the group's picture when there are no
  // transfers at all.
  return (
    <>
      <PeriodPill
        label={title}
        onPress={onTitlePress}
        status={
          closedOn ? (
            <StatusPill label={`${PERIOD_KIND_LABEL.closed} ${shortDate(closedOn)}`} tone="positive" tall />
          ) : (
            <StatusPill label={PERIOD_KIND_LABEL.settled} tone="neutral" tall />
          )
        }
      />
      <TotalSpent
        totalCents={totalCents}
        currency={who.currency}
        expenses={expenseCount}
        people={people}
        stamp={stamp}
      />
      {pays.length > 0 && (
        <>
          <SectionHead
            label="You pay"
            right={
              <SectionFigure
                total={duePays.length > 0 ? payTotal(duePays) : { kind: 'nothing-due' }}
                currency={who.currency}
                tone={colors.text}
              />
            }
          />
          {cards(pays)}
        </>
      )}
      {gets.length > 0 && (
        <>
          <SectionHead
            label="Coming to you"
            right={
              <SectionFigure
                total={comingGets.length > 0 ? getTotal(comingGets) : { kind: 'nothing-due' }}
                currency={who.currency}
                tone={colors.positive}
              />
            }
          />
          {cards(gets)}
        </>
      )}
      {pays.length + gets.length === 0 && transfers.length > 0 && (
        <QuietLine text="Nothing for you to pay or get back." />
      )}
      {tidies.length > 0 && (
        <>
          <SectionHead label="For people who can’t tick their own" />
          {cards(tidies)}
        </>
      )}
      {transfers.length > 0 ? (
        <WholeGroup transfers={planned} who={who} isTrip={isTrip} totalCents={totalCents} />
      ) : (
        <QuietLine text="Everyone was square, so nobody pays anyone." />
      )}
      <Button
        title="Share with the group"
        variant="secondary"
        icon="share-up"
        onPress={onShare}
        style={{ marginTop: space[5], borderRadius: radius.full }}
      />
      {children}
    </>
  );
}

const QuietLine = ({ text }: { text: string }) => (
  <Text color={colors.textMuted} style={{ marginTop: space[6], textAlign: 'center' }}>
    {text}
  </Text>
);

/**
 * `tone` colours a sum only; the two texts have colours of their own.
 */
type SectionFigureProps = { total: PayTotal | GetTotal; currency: string; tone: string };

/**
 * `SettledView` passes `nothing-due` itself when no ticket counts, so `payTotal` and `getTotal`
 * are not called with an empty list.
 */
function SectionFigure({ total, currency, tone }: SectionFigureProps) {
  switch (total.kind) {
    case 'total':
      return <Money cents={total.cents} currency={currency} variant="title2" color={tone} />;
    case 'all-in':
      return (
        <Text variant="bodyStrong" color={colors.positive}>
          ✓ All in
        </Text>
      );
    case 'nothing-due':
      return (
        <Text variant="bodyStrong" color={colors.textMuted}>
          Nothing due now
        </Text>
      );
  }
}

type WholeGroupProps = Pick<SettledViewProps, 'transfers' | 'who' | 'isTrip' | 'totalCents'>;

/** Who pays whom: as a map, or as a list when too many people take part. */
function WholeGroup({ transfers, who, isTrip, totalCents }: WholeGroupProps) {
  // The heading counts these and not `transfers`, so its number agrees with what is drawn below.
  // The result is kept for as long as the caller passes the same array.
  const drawn = useMemo(() => mapTransfers(transfers), [transfers]);
  // Adds `strong`, true for the viewer alone, so that the map and the list can set them apart from
  // the others.
  const people = useMemo(() => ({ ...who, strong: (userId: string) => userId === who.me }), [who]);
  // Shared by both forms. The amount beside the number of payments is the period's spending: with
  // 100,000 cents spent and one payment of 5, it shows one payment and the full 1,000.
  const head = (
    <View style={{ flexDirection: 'row', flexWrap: 'wrap', alignItems: 'baseline', columnGap: space[3] }}>
      <Text variant="micro" color={colors.textMuted} accessibilityRole="header" style={{ flexGrow: 1 }}>
        {isTrip ? 'The whole trip' : 'The whole house'}
      </Text>
      <Text variant="caption" color={colors.textMuted} tabular style={{ flexShrink: 1, textAlign: 'right' }}>
        {plural(drawn.length, 'payment')} · {formatCents(totalCents, who.currency)}
      </Text>
    </View>
  );
  // Asked about the mapped transfers, the same ones that either form then receives, so switching
  // between map and list changes neither the payments nor the heading.
  if (canDrawMap(drawn)) {
    return (
      <SettleCard style={{ marginTop: space[6], padding: space[4] }}>
        {head}
        <MoneyMap transfers={drawn} people={people} currency={who.currency} />
      </SettleCard>
    );
  }
  return (
    <View style={{ marginTop: space[6], gap: space[2] }}>
      {head}
      <ReceiverCards transfers={drawn} people={people} currency={who.currency} />
    </View>
  );
}
