/*
 * Lets the staff read a user's conversation and reply to it. The session is checked first, and
 * only for staff is `Conversation` mounted, whose hook supplies the thread, its messages and the
 * actions. The messages become day stamps and bubbles in one list of entries, and the hook's
 * `follow` flag goes to the scroll area to hold it at the end. A thread marked as deleted has a
 * note where the composer would be.
 */
import { View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { timeOnPhone } from '@/money/dates';
import { NotFoundState } from '@/shell/fallback/not-found';
import { goBackOr } from '@/shell/navigation/leave';
import { Chip, colors, PAGE_PAD, space, Text } from '@/ui';
import { ChatBubble, ChatComposer, DayStamp, MessageScroll, ThreadHeader } from '@/ui/chat';
import { SkeletonChat } from '@/ui/skeletons';
import { RetryBanner } from '@/ui/states';
import { type ChatEntry, threadEntries } from '../chat/chat-words';
import { useIsStaff } from './hq-page';
import { HqFace } from './hq-rows';
import {
  type HqMessage,
  type HqThread,
  hqDevice,
  hqHandle,
  hqKindIcon,
  hqKindLabel,
  hqPersonName,
  hqStatus,
} from './hq-words';
import { useHqThread } from './use-hq-thread';

/** A user's conversation from the side of those who answer. */
export function HqSupportThread({ threadId }: { threadId: string | null }) {
  const isStaff = useIsStaff();
  // A missing id is not found at once, even while the session loads. With an id, a null `isStaff`
  // falls through to the skeleton, so staff don't see "not found" flash up first.
  if (!threadId || isStaff === false) return <NotFoundState />;
  return isStaff ? <Conversation threadId={threadId} /> : <SkeletonChat count={3} faces />;
}

function Conversation({ threadId }: { threadId: string }) {
  // Called in this inner component so that the hook runs for staff only.
  const { thread, phase, messages, pending, follow, ...conversation } = useHqThread(threadId);
  if (phase === 'notFound') return <NotFoundState />;
  // Prompts are removed before the entries are drawn, so `entries[position - 1]` below is really
  // the entry shown above. Without a thread there is no kind to build entries from, hence the
  // empty list.
  const entries = thread
    ? threadEntries(thread.kind, messages, pending).filter(({ type }) => type !== 'prompt')
    : [];
  // Before the thread is there, the header has a general title and icon, and the composer already
  // shows, since only a thread known to be deleted removes it. Replies are text only: photos are
  // switched off, and their handlers do nothing.
  return (
    <View style={{ flex: 1, backgroundColor: colors.bg }}>
      <ThreadHeader
        title={thread ? hqPersonName(thread) : 'Support'}
        subtitle={thread ? subtitleOf(thread) : undefined}
        icon={thread ? hqKindIcon(thread.kind) : 'chatbubbles-outline'}
        onClose={() => goBackOr('/hq/support')}
        right={
          thread?.waiting && (
            <Chip
              label={conversation.marking ? 'Marking…' : 'Mark done'}
              disabled={conversation.marking}
              onPress={conversation.markDone}
            />
          )
        }
      />
      <MessageScroll follow={follow}>
        {phase === 'loading' && <SkeletonChat count={3} faces />}
        {phase === 'failed' && <RetryBanner message="Couldn’t load this chat." onRetry={conversation.load} />}
        {thread &&
          entries.map((entry, position) => (
            <Entry
              key={entry.key}
              entry={entry}
              before={entries[position - 1]}
              thread={thread}
              photosOf={conversation.photosOf}
            />
          ))}
      </MessageScroll>
      {thread?.deleted ? (
        <DeletedNote />
      ) : (
        <ChatComposer
          allowPhotos={false}
          photos={[]}
          maxPhotos={0}
          onAddPhoto={() => {}}
          onRemovePhoto={() => {}}
          placeholder="Reply as Hovi"
          value={conversation.body}
          onChangeText={conversation.setBody}
          onSend={conversation.reply}
          sending={conversation.sending}
        />
      )}
    </View>
  );
}

/**
 * "Waiting" takes the place of the status instead of joining it. A waiting thread with the kind
 * label "Bug" and no handle gives "Bug · Waiting".
 */
const subtitleOf = (thread: HqThread) =>
  [hqHandle(thread), hqKindLabel(thread.kind), thread.waiting ? 'Waiting' : hqStatus(thread)]
    .filter(Boolean)
    .join(' · ');

type EntryProps = {
  entry: ChatEntry<HqMessage>;
  /**
   * Undefined for the first entry, which therefore counts as the start of a run.
   */
  before: ChatEntry<HqMessage> | undefined;
  thread: HqThread;
  photosOf: (message: HqMessage) => string[];
};

function Entry({ entry, before, thread, photosOf }: EntryProps) {
  if (entry.type === 'day') return <DayStamp label={entry.label} />;
  // Narrows the type to a message entry for the lines below; the parent has already filtered
  // prompts out.
  if (entry.type === 'prompt') return null;
  const { message, pending } = entry;
  // Every author other than `user` is drawn on the staff's own side.
  const theirs = message.author === 'user';
  const time = timeOnPhone(message.created_at);
  // The face marks the start of a run of the user's messages. Of two in a row only the first has
  // it, and a reply or a day stamp in between makes the next one show it again. The device is
  // added to the time only for the user's messages.
  return (
    <ChatBubble
      mine={!theirs}
      text={message.body}
      photos={photosOf(message)}
      opensPhotos
      time={theirs ? [time, hqDevice(message)].filter(Boolean).join(' · ') : time}
      pending={pending}
      face={<HqFace thread={thread} />}
      name={hqPersonName(thread)}
      showFace={!(before?.type === 'message' && before.message.author === 'user')}
    />
  );
}

function DeletedNote() {
  // The note is the lowest thing on the screen, so it adds the bottom inset to its own padding: an
  // inset of 34 gives 34 plus `space[4]`.
  const { bottom } = useSafeAreaInsets();
  return (
    <View
      style={{
        paddingHorizontal: PAGE_PAD,
        paddingTop: space[4],
        paddingBottom: bottom + space[4],
        borderTopWidth: 1,
        borderTopColor: colors.hairline,
      }}
    >
      <Text variant="caption" color={colors.textMuted} style={{ textAlign: 'center' }}>
        This person deleted their account. Nothing more can be sent.
      </Text>
    </View>
  );
}
