import {
  memo,
  type ReactNode,
  type Ref,
  type RefObject,
  useImperativeHandle,
  useMemo,
  useRef,
  useState,
} from 'react';
import { View } from 'react-native';
import { alertWhenLabel } from '@/money/when-label';
import { ListEntrance } from '@/ui/base/fade-in';
import { reduceMotion } from '@/ui/base/motion';
import { useSteady } from '@/ui/base/use-steady';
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
  /** One function for good, as all rows are drawn anew with another. */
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
  timeLabel = alertWhenLabel,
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
  const showQuoted = useSteady((id: string) =>
    show(id, () => setFlash(({ count }) => ({ id, count: count + 1 }))),
  );
  const reply = useSteady(onReply);
  const hold = useSteady(onHold);
  return (
    <View ref={log} collapsable={false} style={{ gap }}>
      {drawn.map((message) => (
        <LogRow
          key={message.id}
          rows={rows}
          message={message}
          answered={quoteOf(message, byId)?.original}
          context={context}
          tone={tone}
          time={timeLabel(message.created_at)}
          onReply={reply}
          onHold={hold}
          onQuotePress={onShowMessage && showQuoted}
          metaOf={metaOf}
          isNew={isNew?.(message) ?? false}
          pinned={message.id === pinnedId}
          flash={flash.id === message.id ? flash.count : 0}
        />
      ))}
    </View>
  );
}

type LogRowProps = Pick<MessageLogProps, 'context' | 'tone' | 'onReply' | 'onHold' | 'metaOf'> & {
  rows: RefObject<Map<string, View>>;
  message: Message;
  /** Absent when it answers none, null when the answered one is gone. */
  answered?: Message | null;
  onQuotePress?: (id: string) => void;
  time: string;
  isNew: boolean;
  pinned: boolean;
  flash: number;
};

const LogRow = memo(function LogRow({
  rows,
  message,
  answered,
  context,
  onReply,
  onHold,
  onQuotePress,
  metaOf,
  isNew,
  ...look
}: LogRowProps) {
  return (
    <View
      collapsable={false}
      aria-live={isNew ? 'polite' : undefined}
      ref={(row) => {
        if (row) rows.current.set(message.id, row);
        return () => void rows.current.delete(message.id);
      }}
    >
      <ListEntrance delay={isNew && !reduceMotion() ? 0 : null}>
        <MessageRow
          {...look}
          message={message}
          context={context}
          quote={answered && quotedFrom(answered, context)}
          onReply={() => onReply(message)}
          onHold={() => onHold(message)}
          onQuotePress={answered && onQuotePress ? () => onQuotePress(answered.id) : undefined}
          meta={metaOf?.(message, answered ?? null)}
        />
      </ListEntrance>
    </View>
  );
});
