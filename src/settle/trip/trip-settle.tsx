/*
 * Shows one trip's settle-up, or its open period while there is none to show, with the next step
 * at its foot. `loadTripSettle` brings the data, the marks of tapped tickets are laid over it, and
 * stage, stamp, title and captions are worked out from the result on each render. Ticket writes
 * and the steps of the trip's money get a reload to call when they are through. Two things decide
 * which settle-up is asked for: `chosen`, an older one opened for a look, goes before `onShow`,
 * the one the page holds on to.
 */
import { router, useFocusEffect, useLocalSearchParams } from 'expo-router';
import { useCallback, useMemo, useRef, useState } from 'react';
import { View } from 'react-native';
import { useFocusData } from '@/core/data/use-focus-data';
import { peopleOf } from '@/core/groups/people';
import { type LoadedGroup, myRole, useGroup } from '@/core/groups/use-group';
import type { GroupRecord, SettlementRecord } from '@/core/records';
import { useSession } from '@/core/session/session-provider';
import { todayStr } from '@/money/dates';
import { closedOn, settleBlocked, waitedFor } from '@/money/settle-periods';
import { plural } from '@/money/text';
import { withStatusMarks } from '@/money/transfer-tickets';
import { orderedTransfers } from '@/money/transfers';
import { GroupToCome } from '@/shell/fallback/group-to-come';
import { goBackOr } from '@/shell/navigation/leave';
import { isOrganiser, LateJoinerCard, tripPhase, useLateJoins } from '@/trips';
import { Button, colors, space, Text } from '@/ui';
import { useSteady } from '@/ui/base/use-steady';
import { AppHeader } from '@/ui/headers/app-header';
import { periodEntries } from '../entries/period-entries';
import { useKnownMembers } from '../known-members';
import { plannedPayments } from '../map/planned-payments';
import { payeesOf } from '../payid/payid-rules';
import { usePayIds } from '../payid/use-pay-ids';
import { mayTidy, settlePeople } from '../people';
import { AlsoUnpaid } from '../period/also-unpaid';
import { SettleFrame } from '../period/settle-frame';
import { SettlePeriod } from '../period/settle-period';
import { SettleSkeleton } from '../period/settle-skeleton';
import { useAutoClose } from '../settlements/use-auto-close';
import { SettleShareSheet } from '../share/share-sheet';
import { paymentsLeft, type StampText, tripEndedOn, tripStamp, WAITING } from '../stamps/settle-stamp';
import { useTicketMarks } from '../tickets/use-ticket-marks';
import { Celebration } from './celebration';
import { tripFoot } from './trip-foot';
import { loadTripSettle } from './trip-settle-data';
import {
  loggedSinceCaption,
  recalculableCaption,
  tripStage,
  tripTitle,
  whoHoldsIt,
} from './trip-settle-rules';
import { usePayOff } from './use-pay-off';
import { type Landing, useTripMoneySteps } from './use-trip-money-steps';

/** Takes a trip from its last day to the last payment. */
export function TripSettle() {
  const { session } = useSession();
  const { group, ...loaded } = useGroup();
  const { settlement: named = null } = useLocalSearchParams<{ settlement?: string }>();
  if (group && loaded.isTrip) {
    // Another trip or another named settle-up mounts `TripMoney` anew, so `chosen`, `onShow` and
    // `landing` never carry over from the one before.
    const key = `${group.id} ${named}`;
    return <TripMoney key={key} trip={group} named={named} me={session?.user.id ?? ''} {...loaded} />;
  }
  // A group that has loaded but is no trip is shown as not found.
  return <GroupToCome {...loaded} phase={group ? 'notFound' : loaded.phase} title="Settle up" />;
}

type TripMoneyProps = Pick<LoadedGroup, 'members' | 'active' | 'refresh'> & {
  trip: GroupRecord;
  /** The settle-up that a link names. */
  named: string | null;
  me: string;
};

/** Whoever has reopened the trip in its settings, which lie over this page, comes back to the trip's own page. */
function useReopened(trip: GroupRecord): void {
  // Made steady so that it can be called from the focus effect without being a cause to run it
  // again.
  const isEnded = useSteady(() => tripPhase(trip) === 'ended');
  const wasEnded = useRef(false);
  useFocusEffect(
    useCallback(() => {
      // `wasEnded` is written when the page loses focus and compared when it gets it back. On the
      // first focus it is still false, so nobody is sent away on arrival. A trip reopened with
      // this page's own button isn't caught here, as the page keeps its focus meanwhile.
      if (wasEnded.current && !isEnded()) router.replace(`/trip/${trip.id}`);
      return () => {
        wasEnded.current = isEnded();
      };
    }, [isEnded, trip.id]),
  );
}

function TripMoney({ trip, named, active, refresh, me, ...people }: TripMoneyProps) {
  const members = useKnownMembers(people.members);
  useReopened(trip);
  /** An older settle-up, to look at for a moment. */
  const [chosen, choose] = useState<string | null>(null);
  /** It stays there once it is paid up: another one in its place would take the presses that were meant for it. */
  const onShow = useRef(named);
  // Runs again when `chosen` changes. With `chosen` null, `onShow` is asked for; if that is null
  // too, `loadTripSettle` picks one itself.
  const load = useFocusData(async () => {
    // What the organiser does with the trip changes the others' screens too.
    const [loaded] = await Promise.all([loadTripSettle(trip.id, chosen ?? onShow.current), refresh()]);
    // Left alone while an older settle-up is looked at, so that "Back" returns to the one that was
    // there before.
    if (!chosen) onShow.current = loaded.current?.id ?? null;
    return loaded;
  }, [chosen]);
  const lateJoins = useLateJoins(trip, me, active);
  // Held back until the late joiners are known as well: until then there is neither a foot to hold
  // nor a period to read.
  const data = lateJoins.loading ? null : load.data;
  const { marks, actions, sheet } = useTicketMarks({ name: peopleOf(members).nameOf, refresh: load.renewed });
  // Both get the marks, because they are often the same settle-up: the period is drawn from
  // `current`, and `useAutoClose` watches `open`.
  const { current, open } = useMemo(() => {
    const withMarks = (settlement?: SettlementRecord | null) =>
      settlement ? withStatusMarks(settlement, marks) : null;
    return { current: withMarks(data?.current), open: withMarks(data?.open) };
  }, [data, marks]);
  useAutoClose(open, load.refresh);
  // Taken from the loaded settle-up, not from the copy with marks.
  const payIdOf = usePayIds(payeesOf(me, [data?.current ?? null]));

  const [landing, setLanding] = useState<Landing | null>(null);
  const [sharing, setSharing] = useState(false);
  // Lets go of the settle-up held in `onShow` before loading. Say a closed one is on show, none is
  // open and 3 expenses were logged since: `load.renewed` alone would bring the closed one back,
  // whereas this leads to the open period with those 3.
  const renewed = () => {
    onShow.current = null;
    return load.renewed();
  };
  const steps = useTripMoneySteps(trip, { load: { renewed }, setLanding });
  // Gets `current` with its marks, and a callback that stays the same between renders. 'CLOSED'
  // then makes the stamp that reads 'SETTLED' count as fresh.
  const payOff = usePayOff(
    data !== null,
    current,
    useCallback(() => setLanding('CLOSED'), []),
  );

  const who = useMemo(() => settlePeople(members, me, trip.currency), [members, me, trip.currency]);
  const isAdmin = myRole({ active }, me) === 'admin';
  const organises = isOrganiser(trip, me);
  const running = trip.status === 'active';
  const today = todayStr();
  // Worked out from the copy with marks, so a tap can move the stage before its write is through.
  const stage = tripStage(current);
  const transfers = orderedTransfers(current?.settlement_transfers ?? []);
  const planned = plannedPayments(current, transfers);
  const balances = data?.balances ?? new Map();
  // Empty as soon as a settle-up is on show; what was logged since is then only counted, in
  // `loggedSince` and on the button that leads to it.
  const expenses = current ? [] : (data?.unsettled ?? []);
  // An older settle-up goes by its own days, as on the button that led to it.
  const isOlder = current && data?.settlements.some(({ created_at }) => created_at > current.created_at);
  // Without the trip's own dates `tripTitle` falls back on those of the settle-up. The latest one
  // keeps the dates from the settings, where they are set.
  const days = isOlder ? {} : trip.settings;
  const title = tripTitle(days, current, expenses, today);

  const stamp = tripStamp({
    status: trip.status,
    lockedOn: current && (current.end_date ?? today),
    endedOn: tripEndedOn(trip.settings, today),
    locked: current && { status: current.status, left: paymentsLeft(transfers) },
  });
  // The first person found with a payment still open who is no longer a member; undefined when
  // there is none. Such a person takes "Recalculate" away from the organiser.
  const gone = whoHoldsIt(transfers, who.member);
  const loggedSince = open ? (data?.unsettled.length ?? 0) : 0;
  const recalculates = organises && !gone;
  // The day from which anybody may settle the newer expenses. It stays null for an organiser who
  // can recalculate, while the trip still runs, and when the open settle-up doesn't block the next
  // one. An organiser held up by somebody who left does get the day.
  const settledFrom =
    open && !recalculates && !running && settleBlocked(open, today) ? waitedFor(open) : null;
  // `as const` keeps the icon's name a literal type instead of a plain string.
  const settings = {
    icon: 'settings-outline',
    label: 'Trip settings',
    onPress: () => router.push({ pathname: '/trip-settings', params: { group: trip.id } }),
  } as const;

  // The foot is left out while an older settle-up is looked at, so ending and settling can't be
  // held from there. The notes and "Recalculate" need the open settle-up itself to be on show.
  // "Back" first leaves a chosen settle-up and only otherwise the page.
  return (
    <View style={{ flex: 1, backgroundColor: colors.bg }}>
      <AppHeader title={running && !current ? 'End trip' : 'Settle up'} actions={[settings]} />
      <SettleFrame
        period={current?.id ?? 'open'}
        error={load.error}
        onRetry={load.refresh}
        refreshing={load.refreshing}
        onRefresh={load.pullToRefresh}
        foot={
          data && !chosen
            ? tripFoot({
                trip,
                stage,
                expenses,
                settlements: data.settlements,
                requests: data.requests,
                today,
                balances,
                who,
                organises,
                steps,
              })
            : null
        }
        overlay={
          <>
            {sheet({ who, period: title, payIdOf })}
            <SettleShareSheet
              visible={sharing}
              onClose={() => setSharing(false)}
              model={{ isTrip: true, title, balances, transfers: planned, who }}
            />
          </>
        }
      >
        {(load.loading || lateJoins.loading) && <SettleSkeleton />}
        {!chosen && (
          <LateJoinerCard
            trip={trip}
            me={me}
            members={members}
            active={active}
            expenses={data?.unsettled ?? null}
            lateJoins={lateJoins}
            onAdded={load.refresh}
            style={{ marginBottom: space[4] }}
          />
        )}
        {data && (
          <SettlePeriod
            stage={stage}
            title={title}
            who={who}
            isTrip
            expenses={expenses}
            expenseCount={data.expenseCount}
            balances={balances}
            transfers={transfers}
            planned={planned}
            closedOn={current && closedOn(current)}
            canTidy={(transfer) => mayTidy(transfer, who, isAdmin)}
            actions={actions}
            onShare={() => setSharing(true)}
            {...periodEntries(expenses, who, true)}
            empty={{ title: 'Nothing to settle', hint: 'No expenses on this trip yet.' }}
            stamp={stamp && { ...stamp, fresh: isLanding(landing, stamp), onLanded: () => setLanding(null) }}
          >
            <AlsoUnpaid
              settlements={data.settlements}
              shown={current?.id ?? null}
              today={today}
              currency={trip.currency}
              onOpen={choose}
              receiver={me}
            />
            {open && open.id === current?.id && (stage === 'settled' || stage === 'incoming') && (
              <>
                {loggedSince > 0 && (organises || settledFrom) && (
                  <Note>{loggedSinceCaption(loggedSince, settledFrom)}</Note>
                )}
                {organises && gone && <Note>{recalculableCaption(who.name(gone))}</Note>}
                {recalculates && <GhostButton title="Recalculate" onPress={() => void steps.recalculate()} />}
              </>
            )}
            {stage === 'closed' && !chosen && data.unsettled.length > 0 && (
              <GhostButton
                title={`Go to ${plural(data.unsettled.length, 'expense')} logged since`}
                onPress={() => void renewed()}
              />
            )}
            {stage === 'closed' && (
              <GhostButton title="Back" onPress={() => (chosen ? choose(null) : goBackOr('/'))} />
            )}
            {organises && tripPhase(trip) === 'ended' && (
              <GhostButton title="Reopen trip" onPress={() => void steps.reopen()} />
            )}
          </SettlePeriod>
        )}
      </SettleFrame>
      {payOff.celebrating && <Celebration onDone={payOff.endCelebration} />}
    </View>
  );
}

/** Whether the stamp on show is the one that the last step has earned. */
function isLanding(landing: Landing | null, { big }: StampText): boolean {
  // 'CLOSED' is no stamp text, so it is matched to 'SETTLED' by hand. After a lock-in the stamp
  // may read `WAITING` instead, and the landing 'SETTLED' fits that as well. Any other landing has
  // to equal the stamp's text.
  if (landing === 'CLOSED') return big === 'SETTLED';
  return landing === big || (landing === 'SETTLED' && big === WAITING);
}

/**
 * Takes one string only, so a caption has to be put together before it is passed in.
 */
const Note = ({ children }: { children: string }) => (
  <Text variant="caption" color={colors.textFaint} style={{ marginTop: space[4], textAlign: 'center' }}>
    {children}
  </Text>
);

const GhostButton = ({ title, onPress }: { title: string; onPress: () => void }) => (
  <Button title={title} variant="ghost" onPress={onPress} style={{ marginTop: space[4] }} />
);
