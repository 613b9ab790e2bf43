/*
 * Draws one card about people who joined a trip late, either a request to approve or an offer to
 * add somebody. A request that waits for this user goes first; otherwise the first joiner not yet
 * put away is offered. Both send their change, then reload the late joins and the page's own data
 * through the wrapped `onAdded`, and that reload moves the card on to the next person or removes
 * it. While a change runs, `busy` holds back both buttons.
 */
import { type ReactNode, useState } from 'react';
import { type StyleProp, View, type ViewStyle } from 'react-native';
import { useDismissed } from '@/core/data/use-dismissed';
import { peopleOf } from '@/core/groups/people';
import type { ExpenseRecord, GroupMemberRecord, GroupRecord } from '@/core/records';
import { formatMoney } from '@/money/money';
import { listedInShort, plural, sentence } from '@/money/text';
import { showHeadsUp, showProblem } from '@/shell/alerts';
import { Avatar, Button, Card, colors, Row, space, Text } from '@/ui';
import { nameLines } from '@/ui/base/font-scale';
import { StepView } from '@/ui/base/step-view';
import { avatarOf, memberName } from '../people';
import { addLateJoiner, answerLateJoin, type LateJoin } from './late-join-data';
import { type LateJoiner, lateJoinKey, lateJoinSummary } from './late-join-rules';
import type { useLateJoins } from './use-late-joins';

type LateJoinerCardProps = {
  trip: GroupRecord;
  me: string;
  /** All, those who left included. */
  members: readonly GroupMemberRecord[];
  active: readonly GroupMemberRecord[];
  /** Null until they are known. */
  expenses: readonly ExpenseRecord[] | null;
  lateJoins: ReturnType<typeof useLateJoins>;
  /**
   * Called after an answer as well, a refusal included, and not just when somebody was added.
   */
  onAdded: () => Promise<void>;
  style?: StyleProp<ViewStyle>;
};

/**
 * Lets somebody who joined late share in what was spent before: whoever decides is asked, and the organiser offered to
 * begin it.
 */
export function LateJoinerCard({ onAdded, lateJoins, ...props }: LateJoinerCardProps) {
  const { trip, me, active, expenses } = props;
  const { data, renewed } = lateJoins;
  // Stands above the early return because hooks have to run in the same order on every render.
  const dismissed = useDismissed(`hovi:late-join:v1:${trip.id}`);
  if (!expenses || !data) return null;
  // Declined rows stay in the data so that nobody is asked twice, but they are no longer a
  // question to this user.
  const mine = data.asked.filter(({ approver, declined }) => approver === me && !declined);
  // The first row picks the person. Rows come sorted by expense, so others about the same person
  // may lie further down; `Request` gathers them.
  const joiner = active.find(({ user_id }) => user_id === mine[0]?.user_id);
  // Late joins and page reload side by side, and `busy` lasts until both are done.
  const shared = { ...props, onAdded: async () => void (await Promise.all([renewed(), onAdded()])) };
  if (joiner) return <Request {...shared} expenses={expenses} joiner={joiner} waiting={mine} />;
  return <Offer {...shared} joiners={data.joiners} dismissed={dismissed} />;
}

/**
 * Without `lateJoins`, since the `onAdded` passed down renews them already.
 */
type AskingProps = Omit<LateJoinerCardProps, 'lateJoins'>;

type RequestProps = AskingProps & {
  /**
   * Narrows the nullable field of the card's props: the card has returned before this if the
   * expenses are unknown.
   */
  expenses: readonly ExpenseRecord[];
  joiner: GroupMemberRecord;
  waiting: readonly LateJoin[];
};

function Request({ trip, members, expenses, onAdded, style, joiner, waiting }: RequestProps) {
  const [busy, setBusy] = useState(false);
  const { nameOf } = peopleOf(members);
  const name = nameOf(joiner.user_id);
  // Never empty, as the joiner was found through one of these rows; `about[0]!` below relies on
  // that. One answer covers them all, because `answerLateJoin` names the joiner and no expenses.
  const about = waiting.filter(({ user_id }) => user_id === joiner.user_id);
  const them = about.length === 1 ? 'it' : 'them';
  const earlier = expenses.filter(({ id }) => about.some(({ expense_id }) => expense_id === id));
  // Adds up the full amounts, not what the joiner would pay: expenses of 12 and 30 read as 42.
  const total = earlier.reduce((sum, { amount }) => sum + amount, 0);
  const what = `${listedInShort(earlier.map(({ description }) => description))} — ${formatMoney(total, trip.currency)}`;

  async function answer(approve: boolean): Promise<void> {
    setBusy(true);
    try {
      await answerLateJoin(trip.id, joiner.user_id, approve);
      await onAdded();
    } catch (error) {
      showProblem({ title: 'Couldn’t send your answer', error, retry: () => void answer(approve) });
    }
    // Reached after a failure too, since the error is caught above; without it the buttons would
    // stay blocked.
    setBusy(false);
  }

  return (
    <JoinCard
      title={`Add ${name} to ${plural(about.length, 'earlier expense')}?`}
      caption={`${what}. ${nameOf(about[0]!.asked_by)} asks, and you decide on ${them}. ${sentence(`If you approve, everyone shares ${them} with ${name}`)}`}
      style={style}
    >
      <Button small title="Approve" loading={busy} onPress={() => void answer(true)} />
      <Button small title="Decline" variant="ghost" disabled={busy} onPress={() => void answer(false)} />
    </JoinCard>
  );
}

type OfferProps = AskingProps & {
  joiners: readonly LateJoiner[];
  dismissed: ReturnType<typeof useDismissed>;
};

function Offer({ trip, members, onAdded, style, joiners, dismissed: { keys, dismiss } }: OfferProps) {
  const [busy, setBusy] = useState(false);
  // While `keys` is null nobody is offered, so somebody put away earlier doesn't flash up before
  // the stored list is read.
  const joiner = keys && joiners.find(({ member }) => !keys.has(lateJoinKey(member)));
  if (!joiner) return null;

  const { nameOf } = peopleOf(members);
  const name = nameOf(joiner.member.user_id);
  const count = joiner.expenseIds.length;

  // Takes the joiner as an argument, so that a retry repeats the same person and expenses even if
  // the card has moved on by then.
  async function add({ member, expenseIds }: LateJoiner): Promise<void> {
    setBusy(true);
    try {
      const outcome = await addLateJoiner(trip.id, member.user_id, expenseIds);
      // Null if everything was simply added. With 2 added and 1 not allowed, it has two lines, and
      // the joiner is put away as well.
      const message = lateJoinSummary(outcome, name, nameOf);
      // Else they are offered again for whatever comes later, and once whoever was asked has left.
      if (outcome.not_allowed) dismiss(lateJoinKey(member));
      if (message) {
        showHeadsUp({ title: `Adding ${name}`, message, content: <JoinerFace member={member} /> });
      }
      // Expenses that were added now hold a share for the joiner, and those asked about are known
      // as asked, so the reloaded offer leaves both out.
      await onAdded();
    } catch (error) {
      showProblem({
        title: `Couldn’t add ${name}`,
        error,
        retry: () => void add({ member, expenseIds }),
      });
    }
    setBusy(false);
  }

  return (
    <JoinCard
      title={`Add ${name} to earlier shared expenses?`}
      caption={`${name} joined after ${plural(count, '“Everyone” expense')}. Adding them splits ${count === 1 ? 'it' : 'those'} between everyone again.`}
      style={style}
    >
      <Button small title={`Add ${name}`} loading={busy} onPress={() => void add(joiner)} />
      <Button
        small
        title="Not now"
        variant="ghost"
        disabled={busy}
        onPress={() => dismiss(lateJoinKey(joiner.member))}
      />
    </JoinCard>
  );
}

type JoinCardProps = { title: string; caption: string; children: ReactNode; style?: StyleProp<ViewStyle> };

/**
 * The title doubles as the step. It contains the person's name, so the next person makes a new
 * step, and a press aimed at the previous one doesn't count for them.
 */
const JoinCard = ({ title, caption, children, style }: JoinCardProps) => (
  <StepView step={title} style={style}>
    <Card pad="compact" style={{ gap: space[2], marginBottom: 0 }}>
      <Text variant="title3">{title}</Text>
      <Text variant="caption" color={colors.textMuted}>
        {caption}
      </Text>
      <Row style={{ flexWrap: 'wrap', gap: space[2], marginTop: space[2] }}>{children}</Row>
    </Card>
  </StepView>
);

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
