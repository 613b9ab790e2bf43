import { useEffect, useRef, useState } from 'react';
import { View } from 'react-native';
import { fetchComments } from '@/core/comments/comments';
import { createRowKeeper } from '@/core/data/keep-rows';
import { useFocusData } from '@/core/data/use-focus-data';
import { useKeptRecord } from '@/core/data/use-kept-record';
import { draftKey } from '@/core/drafts/draft-store';
import type { GroupMemberRecord } from '@/core/records';
import { useSession } from '@/core/session/session-provider';
import { colors, SectionTitle, space, Text } from '@/ui';
import { useIncrementalCount } from '@/ui/base/use-incremental-count';
import { MessageComposer, type MessageComposerHandle } from './message-composer';
import { MessageLog } from './message-log';
import { useDeleteMessage, useMessageMenu } from './message-menu';
import { flatLog, type Message, replyFor, useMessageContext } from './message-model';
import { houseTone, type MessageTone } from './tone';
import { useSending } from './use-sending';

const FIRST_DRAWN = 15;

type CommentsProps = {
  expenseId: string;
  groupId: string;
  members: GroupMemberRecord[];
  /** They go with their expense, but stay on its page while that closes. */
  isKept: boolean;
  tone?: MessageTone;
  onComposerFocus?: () => void;
  /** Scrolls so that this place of the section shows; answers whether it did. */
  onShowMessage?: (y: number) => boolean;
};

/** What people say about an expense. */
export function Comments({
  expenseId,
  groupId,
  members,
  isKept,
  tone = houseTone,
  onComposerFocus,
  onShowMessage,
}: CommentsProps) {
  const viewerId = useSession().session?.user.id ?? null;
  const [keepRows] = useState(() => createRowKeeper<Message>());
  const { data, refresh, renewed } = useFocusData(
    async () => keepRows(await fetchComments(expenseId)),
    [expenseId],
  );
  const { record: loaded, keep } = useKeptRecord(data);
  useEffect(() => keep(isKept), [isKept, keep]);
  const { messages, replyingTo, setReplyingTo, send } = useSending({
    groupId,
    expenseId,
    authorId: viewerId,
    members,
    loaded,
    renewed,
  });
  const context = useMessageContext(members, viewerId);
  const composer = useRef<MessageComposerHandle>(null);
  const logTop = useRef(0);

  const all = flatLog(messages);
  const drawn = useIncrementalCount(all.length, FIRST_DRAWN, all.length);
  const reply = (message: Message) => {
    setReplyingTo(replyFor(message, context));
    composer.current?.focus();
  };
  const menu = useMessageMenu({ context, onReply: reply, askDelete: useDeleteMessage(refresh) });

  return (
    <View style={{ gap: space[4] }}>
      <SectionTitle>Comments</SectionTitle>
      {all.length === 0 && (
        <Text variant="caption" color={colors.textMuted}>
          Nothing said yet.
        </Text>
      )}
      <View
        onLayout={({ nativeEvent }) => {
          logTop.current = nativeEvent.layout.y;
          composer.current?.keepInSight();
        }}
      >
        <MessageLog
          messages={all.slice(0, drawn)}
          context={context}
          tone={tone}
          gap={space[4]}
          onReply={reply}
          onHold={menu.open}
          onShowMessage={onShowMessage && ((y) => onShowMessage(logTop.current + y))}
        />
      </View>
      <MessageComposer
        ref={composer}
        members={members}
        viewerId={viewerId}
        draft={draftKey('comments', expenseId)}
        placeholder="Add a comment…"
        sendLabel="Post comment"
        tone={tone}
        replyingTo={replyingTo}
        onCancelReply={() => setReplyingTo(null)}
        onFocus={onComposerFocus}
        onSend={send}
      />
      {menu.sheet}
    </View>
  );
}
