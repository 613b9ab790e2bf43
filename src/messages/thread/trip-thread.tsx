/*
 * Puts together a trip's talk: the log, the bar for a pinned message and the composer. `comms` is
 * what joins them: the log sets the message being answered on it and focuses the composer through
 * its ref, and the composer shows that reply, cancels it and sends. The log waits for names and
 * messages before it mounts, since part of its state is fixed on the first render.
 */
import { type Ref, useCallback, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { KeyboardStickyView } from 'react-native-keyboard-controller';
import { draftKey } from '@/core/drafts/draft-store';
import { memberOf } from '@/core/groups/find-member';
import type { GroupMemberRecord } from '@/core/records';
import { dateStr, todayStr, weekdayOnPhone } from '@/money/dates';
import {
  colors,
  control,
  EmptyState,
  iconSize,
  OfflineNotice,
  PAGE_PAD,
  pressedOpacity,
  space,
  Text,
} from '@/ui';
import { useIncrementalCount } from '@/ui/base/use-incremental-count';
import { useSteady } from '@/ui/base/use-steady';
import { useComposerDock } from '@/ui/chat';
import { Press } from '@/ui/controls/press';
import { Icon } from '@/ui/icons/icon';
import { SkeletonChat } from '@/ui/skeletons';
import { useToastsAbove } from '@/ui/toasts';
import { MessageComposer } from './message-composer';
import { MessageLog, type MessageLogHandle } from './message-log';
import { useDeleteMessage, useMessageMenu } from './message-menu';
import { authorName, flatLog, type Message, oneLine, replyFor, useMessageContext } from './message-model';
import { tripTone } from './tone';
import type { TripComms } from './use-trip-comms';

/**
 * Handed to `useIncrementalCount` along with the full length; what comes back says how many of the
 * newest messages are drawn.
 */
const FIRST_DRAWN = 20;

/** "Today 09:15", else the day. */
function whenLabel(timestamp: string): string {
  const at = new Date(timestamp);
  // A timestamp that can't be parsed must not reach the date helpers below.
  if (Number.isNaN(at.getTime())) return '';
  if (dateStr(at) !== todayStr()) return weekdayOnPhone(at);
  // `h23` runs from 00 to 23, so a quarter past midnight reads "00:15" and not "24:15".
  return `Today ${at.toLocaleTimeString('en-AU', { hour: '2-digit', minute: '2-digit', hourCycle: 'h23' })}`;
}

type TripCommsLogProps = {
  logRef: Ref<MessageLogHandle>;
  comms: TripComms;
  /** Nobody is known by name yet. */
  waiting: boolean;
  members: readonly GroupMemberRecord[];
  viewerId: string | null;
  onOpenExpense: (expenseId: string) => void;
  pinnedId: string | null;
  /** Null unpins. */
  onPin: (message: Message | null) => void;
  onShowMessage: (y: number) => boolean;
};

export function TripCommsLog({ waiting, ...props }: TripCommsLogProps) {
  // `Messages` mounts only once the first load is over. Mounted sooner, it would take an empty log
  // as its starting point and count the whole history as new.
  return waiting || props.comms.booting ? <SkeletonChat count={4} faces /> : <Messages {...props} />;
}

function Messages(props: Omit<TripCommsLogProps, 'waiting'>) {
  const { comms, members, viewerId, onOpenExpense, pinnedId, onPin, onShowMessage } = props;
  const context = useMessageContext(members, viewerId);
  // Sorted into a new array, with the oldest first, so the newest stand at the end, where the two
  // lines below look for them.
  const all = flatLog(comms.messages);
  // Set once and kept: messages from others count as new when they were written after the last one
  // that was there on opening.
  const [newestAtFirst] = useState(() => all.at(-1)?.created_at ?? '');
  const drawn = useIncrementalCount(all.length, FIRST_DRAWN, all.length);
  // The reply is set before the focus moves, and the optional call covers a composer that isn't
  // mounted.
  const reply = (message: Message) => {
    comms.setReplyingTo(replyFor(message, context));
    comms.composerRef.current?.focus();
  };
  const menu = useMessageMenu({
    context,
    onReply: reply,
    askDelete: useDeleteMessage(comms.refresh),
    onPin,
    pinnedId,
  });

  // The only thing `expenseLinkOf` depends on, so that callback changes only when this does, not
  // whenever the caller passes a new function.
  const openExpense = useSteady(onOpenExpense);
  // Names the expense a message belongs to, unless it answers one about the same expense, whose
  // quote already shows it. With a parent that is gone, or with none, the link appears.
  const expenseLinkOf = useCallback(
    ({ expense_id, expenses }: Message, parent: Message | null) =>
      expense_id && expenses && parent?.expense_id !== expense_id ? (
        <ExpenseLink description={expenses.description} onPress={() => openExpense(expense_id)} />
      ) : null,
    [openExpense],
  );

  // The hooks all stand above these returns, as they must run in the same order on each render.
  // This check comes before the next one: with the messages unknown, "No messages yet" would be a
  // claim nobody can make.
  if (!all.length && comms.unknown) return <OfflineNotice error={comms.error} onRetry={comms.refresh} />;
  if (!all.length) return <EmptyState ghost="chat" badge="0" title="No messages yet" />;
  // The log draws the end of the list but gets all of it in `resolveFrom`, so an answer can find a
  // parent that isn't drawn. With 50 messages and 20 drawn, those at 30 to 49 show, and a quote
  // may still come from the one at 5.
  return (
    <>
      <MessageLog
        ref={props.logRef}
        messages={all.slice(-drawn)}
        resolveFrom={all}
        context={context}
        tone={tripTone}
        gap={space[5]}
        timeLabel={whenLabel}
        pinnedId={pinnedId}
        onReply={reply}
        onHold={menu.open}
        onShowMessage={onShowMessage}
        isNew={({ author_id, created_at }) => author_id !== viewerId && created_at > newestAtFirst}
        metaOf={expenseLinkOf}
      />
      {menu.sheet}
    </>
  );
}

/**
 * Sits in the line of the name, so a long description shrinks to one line instead of pushing the
 * rest away.
 */
function ExpenseLink({ description, onPress }: { description: string; onPress: () => void }) {
  return (
    <Press
      role="link"
      label={`Open ${description}`}
      reach={space[3]}
      onPress={onPress}
      style={styles.link}
      pressedStyle={{ opacity: 0.6 }}
    >
      <Text variant="caption" color={colors.textFaint}>
        ·
      </Text>
      <Icon name="receipt-outline" size={iconSize.sm} color={colors.textFaint} />
      <Text variant="caption" color={colors.textFaint} numberOfLines={1} style={{ flexShrink: 1 }}>
        {description}
      </Text>
    </Press>
  );
}

type PinnedBarProps = { message: Message; members: readonly GroupMemberRecord[]; onPress: () => void };

/**
 * The label carries the whole text for screen readers, while the bar shows it folded into one line
 * and cut to fit.
 */
export function PinnedBar({ message, members, onPress }: PinnedBarProps) {
  // An author who isn't found reads as "Someone".
  const name = authorName(memberOf(members, message.author_id));
  return (
    <Press
      label={`Pinned, ${name}: ${message.body}`}
      accessibilityHint="Shows the message"
      onPress={onPress}
      style={styles.pinned}
      pressedStyle={{ opacity: pressedOpacity }}
    >
      <Icon name="pin" size={iconSize.sm} color={colors.tripDeep} />
      <Text variant="caption" color={colors.tripDeep} numberOfLines={1} style={{ flex: 1 }}>
        {`${name} · ${oneLine(message.body)}`}
      </Text>
    </Press>
  );
}

type TripCommsComposerProps = {
  comms: TripComms;
  groupId: string;
  members: readonly GroupMemberRecord[];
  viewerId: string | null;
  /** Told as soon as a message is on its way. */
  onSent: () => void;
};

/** Rides on the keyboard. */
export function TripCommsComposer({ comms, groupId, members, viewerId, onSent }: TripCommsComposerProps) {
  // `rest` pads the dock at the bottom, and `lift` shifts it while the keyboard is open.
  const { rest, lift } = useComposerDock();
  // Gets the layout of the dock, so it hears of a new height when the composer grows or a reply
  // appears in it.
  const toastsAbove = useToastsAbove();
  return (
    <KeyboardStickyView offset={{ closed: 0, opened: lift }}>
      <View onLayout={toastsAbove} style={[styles.dock, { paddingBottom: rest }]}>
        <MessageComposer
          ref={comms.composerRef}
          members={members}
          viewerId={viewerId}
          draft={draftKey('comms', groupId)}
          placeholder="Message the trip…"
          sendLabel="Send message"
          tone={tripTone}
          replyingTo={comms.replyingTo}
          onCancelReply={() => comms.setReplyingTo(null)}
          onSend={(text) => {
            // Not awaited, so `onSent` runs right after the call and not after the answer. The
            // result goes back to the composer, which can then tell how the sending ended.
            const sent = comms.send(text);
            onSent();
            return sent;
          }}
        />
      </View>
    </KeyboardStickyView>
  );
}

const styles = StyleSheet.create({
  link: { flexDirection: 'row', alignItems: 'center', gap: space[1], flexShrink: 1 },
  pinned: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: space[2],
    minHeight: control.target,
    paddingHorizontal: space[3],
    borderRadius: 10,
    backgroundColor: colors.tripWash,
  },
  dock: {
    paddingHorizontal: PAGE_PAD,
    paddingTop: space[3],
    backgroundColor: colors.bg,
    borderTopWidth: StyleSheet.hairlineWidth,
    borderTopColor: colors.hairline,
  },
});
