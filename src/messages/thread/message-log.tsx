import { type ReactNode, type Ref, useImperativeHandle, useMemo, useRef, useState } from 'react';
import { View } from 'react-native';
import { ListEntrance } from '@/ui/base/fade-in';
import { reduceMotion } from '@/ui/base/motion';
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

export type MessageLogHandle = {
  /** Scrolls to a message of the log. */
  show: (id: string) => void;
};

type MessageLogProps = {
  ref?: Ref<MessageLogHandle>;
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
  /** Has come in while the log shows: it fades in, and is read out. */
  isNew?: (message: Message) => boolean;
  metaOf?: (message: Message, parent: Message | null) => ReactNode;
  pinnedId?: string | null;
  /** Where answered messages are looked up, in place of those drawn. */
  resolveFrom?: readonly Message[];
};

/** The oldest at the top. A press on a quote leads to what it quotes. */
export function MessageLog({
  ref,
  messages,
  context,
  tone = houseTone,
  gap,
  timeLabel,
  onReply,
  onHold,
  onShowMessage,
  isNew,
  metaOf,
  pinnedId,
  resolveFrom,
}: MessageLogProps) {
  const drawn = useMemo(() => flatLog(messages), [messages]);
  const byId = useMemo(() => messagesById(resolveFrom ?? drawn), [resolveFrom, drawn]);
  const log = useRef<View>(null);
  const rows = useRef(new Map<string, View>());
  const [flash, setFlash] = useState<{ id: string | null; count: number }>({ id: null, count: 0 });

  // Measured at the press: browsers don't tell when a row moves because older ones come in above it.
  const show = (id: string, onShown?: () => void) => {
    if (!log.current) return;
    rows.current.get(id)?.measureLayout(log.current, (_x, y) => {
      if (onShowMessage?.(y)) onShown?.();
    });
  };
  useImperativeHandle(ref, () => ({ show }));
  const showQuoted = (id: string) => show(id, () => setFlash(({ count }) => ({ id, count: count + 1 })));
  return (
    <View ref={log} collapsable={false} style={{ gap }}>
      {drawn.map((message) => {
        const reply = quoteOf(message, byId);
        const parent = reply?.original ?? null;
        return (
          <View
            key={message.id}
            collapsable={false}
            aria-live={isNew?.(message) ? 'polite' : undefined}
            ref={(row) => {
              if (row) rows.current.set(message.id, row);
              return () => void rows.current.delete(message.id);
            }}
          >
            <ListEntrance delay={isNew?.(message) && !reduceMotion() ? 0 : null}>
              <MessageRow
                message={message}
                context={context}
                quote={reply ? parent && quotedFrom(parent, context) : undefined}
                tone={tone}
                timeLabel={timeLabel}
                onReply={() => onReply(message)}
                onHold={() => onHold(message)}
                onQuotePress={parent && onShowMessage ? () => showQuoted(parent.id) : undefined}
                meta={metaOf?.(message, parent)}
                pinned={message.id === pinnedId}
                flash={flash.id === message.id ? flash.count : 0}
              />
            </ListEntrance>
          </View>
        );
      })}
    </View>
  );
}
