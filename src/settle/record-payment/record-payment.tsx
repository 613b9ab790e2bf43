/*
 * Shows one transfer, named by the link's parameter, and lets the viewer record that it has
 * arrived. The screen loads the group's settle-ups, keeps the payments of the open one that holds
 * the transfer, and then shows a placeholder, a reason why there is nothing to do, or the
 * Recording form. Sliding there runs record from useRecording, which saves first and only then
 * counts the event, asks for a rating and leaves. A failure stays on the screen as text.
 */
import { useLocalSearchParams } from 'expo-router';
import { useState } from 'react';
import { ScrollView, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useFocusData } from '@/core/data/use-focus-data';
import { TRAVEL_LAUNCHED } from '@/core/flags/launch';
import { peopleOf } from '@/core/groups/people';
import { myRole, useGroup, useWhoIsHereNow } from '@/core/groups/use-group';
import { markReceived } from '@/core/payments/transfer-data';
import { failureWords } from '@/core/problems';
import type { GroupRecord, SettlementTransferRecord } from '@/core/records';
import { useSession } from '@/core/session/session-provider';
import { track } from '@/core/statistics/usage-statistics';
import { dateStr, shortDate } from '@/money/dates';
import { formatCents, toCents } from '@/money/money';
import { isMe, personInSentence } from '@/money/person-labels';
import { GroupToCome } from '@/shell/fallback/group-to-come';
import { goBackOr, useLeave } from '@/shell/navigation/leave';
import { maybeAskForRating } from '@/shell/rating/maybe-ask-for-rating';
import {
  Button,
  colors,
  EmptyState,
  ErrorText,
  Group,
  Hero,
  ListRow,
  OfflineNotice,
  PAGE_PAD,
  space,
  Text,
} from '@/ui';
import { SlideCommit } from '@/ui/controls/slide';
import { AppHeader } from '@/ui/headers/app-header';
import { SkeletonCard } from '@/ui/skeletons';
import { useKnownMembers } from '../known-members';
import { avatarOf, type SettlePeople, settlePeople } from '../people';
import { fetchSettlements } from '../settlements/settlement-data';
import { recordingNotes } from './recording-notes';

/** Where a link leads that asks whether a payment has arrived. */
export function RecordPayment() {
  // A link without the parameter matches no transfer, so it ends at “Nothing to record”.
  const { transfer: asked } = useLocalSearchParams<{ transfer?: string }>();
  const { session } = useSession();
  const { group, active, isTrip, phase, error, refresh, ...people } = useGroup();
  const members = useKnownMembers(people.members);
  useWhoIsHereNow();
  // The result has three meanings that content tells apart: null means no group yet, an empty list
  // means that no open settle-up holds the transfer, and a filled list is that settle-up's
  // payments.
  const load = useFocusData(async () => {
    if (!group) return null;
    const { open, history } = await fetchSettlements(group.id, 1);
    // An older settle-up in the history can be open again, so the status decides and not the place
    // in the result. The optional chaining covers a missing open one, which the filter drops.
    const waiting = [open, ...history].filter((settlement) => settlement?.status === 'open');
    const payments = waiting.map((settlement) => settlement?.settlement_transfers ?? []);
    // Keeps the transfer's siblings as well, because othersOpen is counted from them.
    return payments.find((transfers) => transfers.some(({ id }) => id === asked)) ?? [];
  }, [group?.id, asked]);
  const transfers = load.data;
  const me = session?.user.id ?? '';

  const content = () => {
    // An empty list is truthy and passes this check, so it reaches the “Nothing to record” answer
    // below instead of waiting as a skeleton.
    if (!group || !transfers || (isTrip && !TRAVEL_LAUNCHED)) {
      return (
        <View style={{ marginTop: space[4] }}>
          {load.error ? (
            <OfflineNotice error={load.error} onRetry={load.refresh} />
          ) : (
            <SkeletonCard lines={5} />
          )}
        </View>
      );
    }
    const transfer = transfers.find(({ id }) => id === asked);
    if (!transfer) {
      return <Nothing badge="?" title="Nothing to record" hint="This transfer isn’t open any more." />;
    }
    // Both 'pending' and 'paid' go on to the form. 'paid' is what the payer says, and the arrival
    // can still be recorded.
    if (transfer.status === 'received' || transfer.status === 'iou') {
      return <Nothing badge="✓" title="Already recorded" hint="This transfer is already marked received." />;
    }
    // Only 'pending' siblings count as others. If the asked transfer stands beside one pending,
    // one paid and one received, othersOpen is 1.
    return (
      <Recording
        group={group}
        transfer={transfer}
        othersOpen={transfers.filter(({ id, status }) => id !== asked && status === 'pending').length}
        who={{ ...settlePeople(members, me, group.currency), name: peopleOf(members).nameOf }}
        isAdmin={myRole({ active }, me) === 'admin'}
      />
    );
  };

  // This hook has to run before the early return below, or the number of hooks would change once
  // the group arrives.
  const { bottom } = useSafeAreaInsets();
  if (!group) return <GroupToCome phase={phase} error={error} refresh={refresh} title="Record payment" />;
  return (
    <View style={{ flex: 1, backgroundColor: colors.bg }}>
      <AppHeader title="Record payment" />
      <ScrollView contentContainerStyle={{ paddingHorizontal: PAGE_PAD, paddingBottom: bottom + space[7] }}>
        {content()}
      </ScrollView>
    </View>
  );
}

const Nothing = ({ badge, title, hint }: { badge: string; title: string; hint: string }) => (
  <>
    <EmptyState ghost="page" badge={badge} title={title} hint={hint} />
    <Button title="Back" variant="secondary" onPress={() => goBackOr('/')} />
  </>
);

type RecordingProps = {
  group: GroupRecord;
  transfer: SettlementTransferRecord;
  /** The settle-up's other payments that nobody has marked yet. */
  othersOpen: number;
  /**
   * Carries the names from peopleOf, which replace the name that settlePeople supplies.
   */
  who: SettlePeople;
  /**
   * Only decides whether the notes explain that an admin records for somebody without an account.
   */
  isAdmin: boolean;
};

/**
 * The amount is converted once, and the same text goes into the notes and the slide's label, so
 * both name the same sum.
 */
function Recording({ group, transfer, othersOpen, who, isAdmin }: RecordingProps) {
  const { running, failure, record } = useRecording(group, transfer);
  const { from_user: from, to_user: to } = transfer;
  // Meant for the start of a sentence or a row. The receiver in the hero's label stands
  // mid-sentence and goes through personInSentence instead.
  const label = (userId: string) => (isMe(userId, who.me) ? 'You' : who.name(userId));
  // The record holds whole currency units: an amount of 6 becomes 600 cents.
  const cents = toCents(transfer.amount);
  const money = formatCents(cents, group.currency);
  const row = (userId: string) => ({ title: label(userId), avatar: avatarOf(who, userId) });
  return (
    <>
      <Hero
        cents={cents}
        currency={group.currency}
        label={`${label(from)} ${isMe(from, who.me) ? 'pay' : 'pays'} ${personInSentence(to, who.me, who.name)}`}
      />
      <Group>
        <ListRow first {...row(from)} caption={saidPaid(transfer)} />
        <ListRow {...row(to)} caption="Owed it" />
      </Group>
      <Text
        variant="micro"
        color={colors.textMuted}
        accessibilityRole="header"
        style={{ marginTop: space[6] }}
      >
        What happens
      </Text>
      {recordingNotes({ transfer, money, othersOpen, who, isAdmin, isTrip: group.type === 'trip' }).map(
        (note) => (
          <Text key={note} color={colors.textMuted} style={{ marginTop: space[2] }}>
            {note}
          </Text>
        ),
      )}
      {failure && <ErrorText style={{ marginTop: space[4], textAlign: 'center' }}>{failure}</ErrorText>}
      <SlideCommit label={`Slide to record ${money}`} loading={running} onCommit={() => void record()} />
    </>
  );
}

/**
 * Goes by paid_at alone, whatever the status is.
 */
const saidPaid = ({ paid_at }: SettlementTransferRecord) =>
  paid_at ? `Said it was paid · ${shortDate(dateStr(new Date(paid_at)))}` : 'Hasn’t said it’s paid';

/**
 * Holds the state of one attempt at a time. After a success running stays true while the screen
 * closes; only a failure resets it, so that the slide can be used again.
 */
function useRecording({ id, type }: GroupRecord, transfer: SettlementTransferRecord) {
  const close = useLeave('/');
  const [running, setRunning] = useState(false);
  const [failure, setFailure] = useState<string | null>(null);

  // Catches a failed save itself, which is why the caller can drop the promise with void.
  async function record(): Promise<void> {
    setRunning(true);
    setFailure(null);
    try {
      // Has to be awaited before the rest: if saving fails, no event is counted, no rating is
      // asked for and the screen stays open.
      await markReceived(transfer);
      // The key of the id depends on the group's type: 'trip' sends trip_id, and any other type
      // sends house_id.
      track('settle_up_recorded', {
        context: type,
        step: 'received',
        [type === 'trip' ? 'trip_id' : 'house_id']: id,
      });
      maybeAskForRating('received');
      close();
    } catch (error) {
      setFailure(failureWords(error, 'That didn’t work. Try again.'));
      setRunning(false);
    }
  }

  return { running, failure, record };
}
