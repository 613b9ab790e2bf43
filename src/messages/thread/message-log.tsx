import { type ReactNode, useMemo, useRef, useState } from 'react';
import { View } from 'react-native';
import {
  flatLog,
  type Message,
  type MessageContext,
  messagesById,
  quotedFrom,
  quoteOf,
} from './message-model';
import { MessageRow } from './message-row';
import { houseTone, type MessageTone } from './tone';

type MessageLogProps = {
  messages: readonly Message[];
  context: MessageContext;
  tone?: MessageTone;
  gap: number;
  timeLabel?: (createdAt: string) => string;
  onReply: (message: Message) => void;
  /** Opens the menu. */
  onHold: (message: Message) => void;
  /** Scrolls so that this place of the log shows; answers whether it did. */
  onShowMessage?: (y: number) => boolean;
  /** Told where each message stands in the log. */
  onMessageLayout?: (id: string, y: number) => void;
  metaOf?: (message: Message, parent: Message | null) => ReactNode;
  pinnedId?: string | null;
  /** Where answered messages are looked up, in place of those drawn. */
  resolveFrom?: readonly Message[];
};

/** The oldest at the top. A press on a quote leads to what it quotes. */
export function MessageLog({
  messages,
  context,
  tone = houseTone,
  gap,
  timeLabel,
  onReply,
  onHold,
  onShowMessage,
  onMessageLayout,
  metaOf,
  pinnedId,
  resolveFrom,
}: MessageLogProps) {
  const drawn = useMemo(() => flatLog(messages), [messages]);
  const byId = useMemo(() => messagesById(resolveFrom ?? drawn), [resolveFrom, drawn]);
  const tops = useRef(new Map<string, number>());
  const [flash, setFlash] = useState<{ id: string | null; count: number }>({ id: null, count: 0 });

  const show = (id: string) => {
    const top = tops.current.get(id);
    if (top !== undefined && onShowMessage?.(top)) setFlash(({ count }) => ({ id, count: count + 1 }));
  };
  return (
    <View style={{ gap }}>
      {drawn.map((message) => {
        const reply = quoteOf(message, byId);
        const parent = reply?.original ?? null;
        return (
          <View
            key={message.id}
            onLayout={({ nativeEvent }) => {
              tops.current.set(message.id, nativeEvent.layout.y);
              onMessageLayout?.(message.id, nativeEvent.layout.y);
            }}
          >
            <MessageRow
              message={message}
              context={context}
              quote={reply ? parent && quotedFrom(parent, context) : undefined}
              tone={tone}
              timeLabel={timeLabel}
              onReply={() => onReply(message)}
              onHold={() => onHold(message)}
              onQuotePress={parent && onShowMessage ? () => show(parent.id) : undefined}
              meta={metaOf?.(message, parent)}
              pinned={message.id === pinnedId}
              flash={flash.id === message.id ? flash.count : 0}
            />
          </View>
        );
      })}
    </View>
  );
}
