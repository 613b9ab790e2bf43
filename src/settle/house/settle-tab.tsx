/*
 * Loads a house's periods, picks the one to show and renders it with its payments, stamp and foot.
 * SettleTab waits for a group, then mounts Periods, which works in a chain: ticket marks are laid
 * over the loaded data, periodsOf turns the result into a list, and useShownPeriod picks one
 * entry. The title, planned payments and stamp are derived from that entry. Steps that change a
 * whole period go through useHouseSteps, which has the data loaded again and then chooses what to
 * show. Until the data is fresh, the controls for those steps are disabled.
 */
import { router, useLocalSearchParams } from 'expo-router';
import { useMemo, useState } from 'react';
import { View } from 'react-native';
import { useFocusData } from '@/core/data/use-focus-data';
import { peopleOf } from '@/core/groups/people';
import { type LoadedGroup, myRole, useGroup, useStrangers } from '@/core/groups/use-group';
import type { GroupRecord } from '@/core/records';
import { useSession } from '@/core/session/session-provider';
import { todayStr } from '@/money/dates';
import { closedOn, settleBlocked, settleStage } from '@/money/settle-periods';
import { withStatusMarks } from '@/money/transfer-tickets';
import { GroupToCome } from '@/shell/fallback/group-to-come';
import { Button, colors, space } from '@/ui';
import { AppHeader } from '@/ui/headers/app-header';
import { periodEntries } from '../entries/period-entries';
import { useKnownMembers } from '../known-members';
import { plannedPayments } from '../map/planned-payments';
import { payeesOf } from '../payid/payid-rules';
import { usePayIds } from '../payid/use-pay-ids';
import { mayTidy, settlePeople } from '../people';
import { AlsoUnpaid } from '../period/also-unpaid';
import { PeriodPicker } from '../period/period-picker';
import { SettleFrame } from '../period/settle-frame';
import { SettlePeriod } from '../period/settle-period';
import { SettleSkeleton } from '../period/settle-skeleton';
import { useAutoClose } from '../settlements/use-auto-close';
import { SettleShareSheet } from '../share/share-sheet';
import { paymentsLeft, periodStamp } from '../stamps/settle-stamp';
import { useTicketMarks } from '../tickets/use-ticket-marks';
import { loadHouseSettle, settleFromPhone } from './house-data';
import { houseFoot } from './house-foot';
import { periodChoices, periodsOf, periodTitle } from './periods';
import { useHouseSteps } from './use-house-steps';
import { useShownPeriod } from './use-shown-period';

/** What everybody owes in a house, period by period, and the way to settle it. */
export function SettleTab() {
  const { session } = useSession();
  const { group, ...people } = useGroup();
  const settings = {
    icon: 'settings-outline',
    label: 'Settings',
    onPress: () => router.push('/settings'),
  } as const;
  if (!group) return <GroupToCome {...people} title="Settle up" />;
  // Keyed by the group's id, so another house mounts Periods afresh: a chosen period, an open
  // picker or a running step of one house doesn't carry over to the next.
  return (
    <View style={{ flex: 1, backgroundColor: colors.bg }}>
      <AppHeader title="Settle up" actions={[settings]} />
      <Periods key={group.id} group={group} me={session?.user.id ?? ''} {...people} />
    </View>
  );
}

type PeriodsProps = Pick<LoadedGroup, 'members' | 'active' | 'isTrip' | 'refresh'> & {
  group: GroupRecord;
  me: string;
};

function Periods({ group, active, isTrip, refresh, me, ...people }: PeriodsProps) {
  // The ticket sheet, `who` and the share sheet all take their people from this list, so somebody
  // whose account is gone has the same name in each of them.
  const members = useKnownMembers(people.members);
  // The dependency list can stay empty because a change of group remounts this component. The
  // cache key holds the user as well as the group, since two people on one phone may see the same
  // house. Kept data passes through settleFromPhone, which fills in fields it lacks, so the code
  // below can read every field.
  const load = useFocusData(() => loadHouseSettle(group.id, isTrip), [], {
    cacheKey: `settle:${me}:${group.id}`,
    persist: settleFromPhone,
    minRefetchMs: 0,
  });
  const { data, fresh } = load;
  const { marks, actions, sheet } = useTicketMarks({
    name: peopleOf(members).nameOf,
    refresh: load.renewed,
    held: !fresh,
  });
  // Everything that shows a payment's status reads this copy, so the periods, the stamp and the
  // foot agree with the marks on the tickets. The loaded data itself stays unmarked.
  const marked = useMemo(() => {
    if (!data) return null;
    const { open, history } = data;
    return {
      ...data,
      open: open && withStatusMarks(open, marks),
      history: history.map((settlement) => withStatusMarks(settlement, marks)),
    };
  }, [data, marks]);
  const open = marked?.open ?? null;
  // Gets null until the data is fresh, so that a settle-up from the cache, which may have changed
  // since, isn't acted on.
  useAutoClose(fresh ? open : null, load.refresh);
  // Takes the unmarked settle-ups, so marking a ticket doesn't alter whose details are asked for.
  const payIdOf = usePayIds(payeesOf(me, data ? [data.open, ...data.history] : []));

  // Read once per render and passed on, so the periods, the choice between them and the foot all
  // reckon with the same day.
  const today = todayStr();
  // Never empty: while `marked` is null it holds just an open period without expenses or balances,
  // which is why `shown` needs no null check.
  const periods = periodsOf(marked, today);
  const { settlement: named } = useLocalSearchParams<{ settlement?: string }>();
  // This may set state during the render: once the data is fresh, a settle-up that shows by itself
  // becomes the chosen one. A link that names an unknown id matches no period, so the choice falls
  // back to the waiting settle-up or the open period.
  const { shown, choose, stampDrops, setStampDrops } = useShownPeriod({
    periods,
    open,
    named: named ?? null,
    fresh,
    today,
  });
  const steps = useHouseSteps(group.id, { load, choose, setStampDrops });
  const [picking, setPicking] = useState(false);
  const [sharing, setSharing] = useState(false);

  const who = useMemo(() => settlePeople(members, me, group.currency), [members, me, group.currency]);
  const isAdmin = myRole({ active }, me) === 'admin';
  const { settlement, transfers, balances } = shown;
  useStrangers([...balances.keys()], { members, refresh });
  // With the open period on show and blocked by the waiting settle-up, the way there belongs to
  // houseFoot, so AlsoUnpaid leaves that settle-up out. Otherwise it would be offered twice.
  const footLeadsThere = !settlement && settleBlocked(open, today);
  const title = periodTitle(shown);
  const planned = plannedPayments(settlement, transfers);
  // Taking the period back would make people owe who have left. What was paid stays paid.
  const holdsWhoLeft = transfers.some(
    ({ status, from_user, to_user }) =>
      status === 'pending' && !(who.member(from_user) && who.member(to_user)),
  );
  // The open period has no settle-up, so null goes in for it. For the others, the payments left
  // are counted from the marked transfers.
  const stamp = periodStamp(
    settlement && { status: settlement.status, left: paymentsLeft(transfers) },
    shown.start,
    shown.end,
  );

  return (
    <SettleFrame
      period={shown.key}
      error={load.error}
      onRetry={load.refresh}
      refreshing={load.refreshing}
      onRefresh={load.pullToRefresh}
      foot={
        data &&
        houseFoot({ group, shown, periods, open, requests: data.requests, today, fresh, steps, choose })
      }
      overlay={
        <>
          {sheet({ who, period: title, payIdOf })}
          <PeriodPicker
            visible={picking}
            onClose={() => setPicking(false)}
            periods={periodChoices(periods, group.currency)}
            selected={shown.key}
            onPick={(key) => {
              choose(key);
              setPicking(false);
            }}
          />
          <SettleShareSheet
            visible={sharing}
            onClose={() => setSharing(false)}
            model={{ isTrip, title, balances, transfers: planned, who }}
          />
        </>
      }
    >
      {load.loading && <SettleSkeleton />}
      {data && (
        <SettlePeriod
          stage={settleStage(settlement)}
          title={title}
          onTitlePress={() => setPicking(true)}
          who={who}
          isTrip={isTrip}
          expenses={shown.expenses}
          expenseCount={shown.expenseCount}
          balances={balances}
          transfers={transfers}
          planned={planned}
          closedOn={settlement && closedOn(settlement)}
          canTidy={(transfer) => mayTidy(transfer, who, isAdmin)}
          actions={actions}
          onShare={() => setSharing(true)}
          {...periodEntries(shown.expenses, who, isTrip)}
          empty={
            open
              ? { title: 'Nothing new yet', hint: 'Anything logged from now on lands in this period.' }
              : { title: 'Everyone is square', hint: 'No unsettled expenses.' }
          }
          stamp={stamp && { ...stamp, fresh: stampDrops, onLanded: () => setStampDrops(false) }}
        >
          <AlsoUnpaid
            settlements={[...(open && !footLeadsThere ? [open] : []), ...(marked?.history ?? [])]}
            shown={shown.key}
            today={today}
            currency={group.currency}
            onOpen={choose}
          />
          {settlement && !isTrip && isAdmin && settlement.id === data.reopenable && !holdsWhoLeft && (
            <Button
              title="Reopen this period"
              variant="ghost"
              small
              disabled={!fresh}
              onPress={() => void steps.reopen(settlement)}
              style={{ marginTop: space[4] }}
            />
          )}
        </SettlePeriod>
      )}
    </SettleFrame>
  );
}
