import { View } from 'react-native';
import { timeOnPhone } from '@/money/dates';
import { NotFoundState } from '@/shell/fallback/not-found';
import { goBackOr } from '@/shell/navigation/leave';
import { colors } from '@/ui';
import { ChatBubble, ChatComposer, DayStamp, MessageScroll, ThreadHeader } from '@/ui/chat';
import { SkeletonChat } from '@/ui/skeletons';
import { RetryBanner } from '@/ui/states';
import {
  CHAT_COPY,
  CHAT_TITLE,
  type ChatEntry,
  type ChatKind,
  type SupportMessageRecord,
  threadEntries,
} from './chat-words';
import { useChatThread } from './use-chat-thread';

type ChatThreadProps = {
  /** Null begins a conversation. */
  threadId: string | null;
  /** Of a new one. */
  newKind: ChatKind;
};

/** The user's conversation with the support team. */
export function ChatThread({ threadId, newKind }: ChatThreadProps) {
  const { kind, phase, load, messages, pending, photosOf, follow, composer } = useChatThread(
    threadId,
    newKind,
  );
  if (phase === 'notFound') return <NotFoundState />;
  const copy = kind && CHAT_COPY[kind];
  const entries = kind ? threadEntries(kind, messages, pending) : [];
  return (
    <View style={{ flex: 1, backgroundColor: colors.bg }}>
      <ThreadHeader title={copy?.title ?? CHAT_TITLE} icon={copy?.icon} onClose={() => goBackOr('/')} />
      <MessageScroll follow={follow}>
        {phase === 'loading' ? (
          <SkeletonChat count={3} faces />
        ) : phase === 'failed' ? (
          <RetryBanner message="Couldn’t load this chat." onRetry={load} />
        ) : (
          entries.map((entry, position) => (
            <Entry key={entry.key} entry={entry} before={entries[position - 1]} photosOf={photosOf} />
          ))
        )}
      </MessageScroll>
      <ChatComposer {...composer} />
    </View>
  );
}

type EntryProps = {
  entry: ChatEntry;
  before: ChatEntry | undefined;
  photosOf: (message: SupportMessageRecord) => string[];
};

function Entry({ entry, before, photosOf }: EntryProps) {
  if (entry.type === 'day') return <DayStamp label={entry.label} />;
  if (entry.type === 'prompt') return <ChatBubble mine={false} text={entry.text} time="" />;
  const { message, pending } = entry;
  const runsOn =
    before?.type === 'prompt' || (before?.type === 'message' && before.message.author === 'team');
  return (
    <ChatBubble
      mine={message.author === 'user'}
      text={message.body}
      photos={photosOf(message)}
      time={timeOnPhone(message.created_at)}
      pending={pending}
      showFace={!runsOn}
    />
  );
}
