import { useState } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { useFocusData } from '@/core/data/use-focus-data';
import { peopleOf } from '@/core/groups/people';
import type { ExpenseRecord, GroupMemberRecord, GroupRecord } from '@/core/records';
import { firstNameOr } from '@/money/person-labels';
import { plural } from '@/money/text';
import { showHeadsUp } from '@/shell/alerts';
import { Avatar, Button, Card, colors, Row, space, Text } from '@/ui';
import { nameLines } from '@/ui/base/font-scale';
import { isOrganiser } from '../model/trip-rules';
import { avatarOf, memberName, NOBODY } from '../people';
import { addLateJoiner, fetchAskedJoins, lateJoinSummary } from './add-late-joiner';
import { type LateJoiner, lateJoiners, lateJoinKey } from './late-join-rules';
import { useDismissed } from './use-dismissed';

type LateJoinerCardProps = {
  trip: GroupRecord;
  me: string;
  /** All, those who left included. */
  members: readonly GroupMemberRecord[];
  active: readonly GroupMemberRecord[];
  /** Null until they are known. */
  expenses: readonly ExpenseRecord[] | null;
  onAdded: () => Promise<void>;
  style?: StyleProp<ViewStyle>;
};

/** Offers the organiser to let somebody who joined late share in what was spent before. */
export const LateJoinerCard = (props: LateJoinerCardProps) =>
  isOrganiser(props.trip, props.me) && <Offer {...props} />;

function Offer({ trip, me, members, active, expenses, onAdded, style }: LateJoinerCardProps) {
  const { keys, dismiss } = useDismissed(trip.id);
  const { data: asked } = useFocusData(() => fetchAskedJoins(trip.id), [trip.id], { beside: true });
  const [busy, setBusy] = useState(false);
  if (!expenses || !keys || !asked) return null;
  const isAsked = (expenseId: string, userId: string) => asked.has(`${expenseId} ${userId}`);
  const joiner = lateJoiners(active, expenses, isAsked).find(({ member }) => !keys.has(lateJoinKey(member)));
  if (!joiner) return null;

  const name = firstNameOr(joiner.member.profile?.name, NOBODY);
  const count = joiner.changes.length;

  async function add(late: LateJoiner): Promise<void> {
    setBusy(true);
    const outcome = await addLateJoiner(late, trip, members, me);
    if (!outcome.again) dismiss(lateJoinKey(late.member));
    setBusy(false);
    void onAdded();
    const message = lateJoinSummary(outcome, name, peopleOf(members).nameOf);
    if (!message) return;
    showHeadsUp({
      title: `Adding ${name}`,
      message,
      content: <JoinerFace member={late.member} />,
      details: outcome.failures.join('\n') || undefined,
    });
  }

  return (
    <Card pad="compact" style={[{ gap: space[2], marginBottom: 0 }, style]}>
      <Text variant="title3">Add {name} to earlier shared expenses?</Text>
      <Text variant="caption" color={colors.textMuted}>
        {`${name} joined after ${plural(count, '“Everyone” expense')}. Adding them splits ${count === 1 ? 'it' : 'those'} between everyone again.`}
      </Text>
      <Row style={{ flexWrap: 'wrap', gap: space[2], marginTop: space[2] }}>
        <Button small title={`Add ${name}`} loading={busy} onPress={() => void add(joiner)} />
        <Button
          small
          title="Not now"
          variant="ghost"
          disabled={busy}
          onPress={() => dismiss(lateJoinKey(joiner.member))}
        />
      </Row>
    </Card>
  );
}

const JoinerFace = ({ member }: { member: GroupMemberRecord }) => (
  <Row style={{ gap: space[3] }}>
    <Avatar {...avatarOf(member)} size="sm" />
    <View style={{ flexShrink: 1 }}>
      <Text variant="bodyStrong" numberOfLines={nameLines()}>
        {memberName(member)}
      </Text>
      <Text variant="caption" color={colors.textMuted}>
        Joined the trip late
      </Text>
    </View>
  </Row>
);
