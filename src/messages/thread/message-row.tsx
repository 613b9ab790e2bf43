/*
 * Draws one message: avatar, name, time, an optional quote and the text with its mentions. The row
 * lies in a swipe that answers it, with a wash behind that lights up on request, and options open
 * by a long press on Android or by a button elsewhere. `MessageRow` settles what a message still
 * being sent may do and hands the result down, so the parts under it needn't know about sending.
 */
import { type ReactNode, useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, {
  useAnimatedStyle,
  useSharedValue,
  withDelay,
  withSequence,
  withTiming,
} from 'react-native-reanimated';
import { splitMentions } from '@/core/comments/mentions';
import { memberPhoto } from '@/core/groups/member-faces';
import { isPlaceholder } from '@/core/groups/members';
import { Avatar, colors, duration, easing, iconSize, isAndroid, space, Text } from '@/ui';
import { useLargeLetters } from '@/ui/base/font-scale';
import { reduceMotion } from '@/ui/base/motion';
import { Press } from '@/ui/controls/press';
import { Icon } from '@/ui/icons/icon';
import {
  authorName,
  isPendingMessage,
  type Message,
  type MessageContext,
  type MessageQuote,
  oneLine,
} from './message-model';
import { QuoteBlock } from './quote-block';
import { SwipeToReply } from './swipe-to-reply';
import { houseTone, type MessageTone } from './tone';

/**
 * Shared by the frame and the quote inside it, so that a hold takes equally long on either.
 */
const HOLD_MS = 400;

type MessageRowProps = {
  message: Message;
  context: MessageContext;
  /** Absent when it answers none, null when the answered one is gone. */
  quote?: MessageQuote | null;
  tone?: MessageTone;
  /** When it was written, in words. */
  time: string;
  onReply?: () => void;
  /** Opens the menu. */
  onHold?: () => void;
  onQuotePress?: () => void;
  /** More in the line of the name. */
  meta?: ReactNode;
  pinned?: boolean;
  /** Lights the row up whenever it grows. */
  flash?: number;
};

export function MessageRow({
  message,
  context,
  quote,
  tone = houseTone,
  time,
  onReply,
  onHold,
  onQuotePress,
  meta,
  pinned = false,
  flash = 0,
}: MessageRowProps) {
  // Undefined when the author isn't among the members of the context; the name then reads
  // "Someone".
  const author = context.byId.get(message.author_id);
  const name = authorName(author);
  const pending = isPendingMessage(message);
  // Undefined while the message is being sent, which takes the long press from the frame and the
  // quote and leaves out the options button, all at once.
  const hold = pending ? undefined : onHold;
  // With large letters the head may wrap, so the time moves to a line of its own instead of
  // squeezing the name.
  const timeBelow = useLargeLetters();
  // The wash comes before the frame so that it is painted behind the words. A quote that can be
  // pressed takes the touches that land on it, so it needs the long press as well; otherwise
  // holding the message there would open nothing.
  return (
    <SwipeToReply enabled={!pending && onReply !== undefined} onReply={() => onReply?.()}>
      <Flash count={flash} color={tone.wash} />
      <Frame
        label={`${name}${pinned ? ', pinned' : ''}: ${message.body}`}
        onReply={pending ? undefined : onReply}
        onHold={hold}
      >
        <Avatar
          size="sm"
          name={name}
          imageUrl={memberPhoto(author)}
          placeholder={isPlaceholder(author?.profile)}
        />
        <View style={styles.words}>
          <View style={[styles.head, timeBelow && { flexWrap: 'wrap' }]}>
            <Text variant="captionMedium" numberOfLines={1} style={styles.name}>
              {name}
            </Text>
            <Text variant="caption" color={colors.textFaint}>
              {pending ? 'sending…' : time}
            </Text>
            {pinned && <Icon name="pin" size={iconSize.sm} color={colors.textMuted} />}
            {meta}
          </View>
          {quote && onQuotePress ? (
            <Press
              label={`Replying to ${quote.name}: ${oneLine(quote.body)}`}
              onPress={onQuotePress}
              onLongPress={hold}
              delayLongPress={HOLD_MS}
              pressedStyle={{ opacity: 0.6 }}
            >
              <QuoteBlock quote={quote} tone={tone} />
            </Press>
          ) : (
            quote !== undefined && <QuoteBlock quote={quote} tone={tone} />
          )}
          <MessageBody body={message.body} knownHandles={context.knownHandles} />
        </View>
      </Frame>
      {hold && !isAndroid && (
        <Press label={`Options for ${name}’s message`} reach={space[2]} onPress={hold} style={styles.options}>
          <Icon name="ellipsis-horizontal" size={iconSize.sm} color={colors.textFaint} />
        </Press>
      )}
    </SwipeToReply>
  );
}

type FrameProps = { label: string; onReply?: () => void; onHold?: () => void; children: ReactNode };

/** On a phone the whole message can be held. A browser has a button for that, and no button may hold another. */
function Frame({ label, onReply, onHold, children }: FrameProps) {
  // Off Android, or with nothing to open, the row is a plain view and what lies inside it is
  // reached on its own.
  if (!onHold || !isAndroid) return <View style={styles.row}>{children}</View>;
  // A screen reader can't swipe the row or hold it in the usual way, so both come as named
  // actions. `onReply` serves only that here, as the swipe has its own handler. "Reply" is listed
  // only when there is a handler, and whatever else is called opens the options.
  return (
    <Press
      label={label}
      accessibilityHint="Long press for options"
      onLongPress={onHold}
      delayLongPress={HOLD_MS}
      accessibilityActions={[
        ...(onReply ? [{ name: 'reply', label: 'Reply' }] : []),
        { name: 'longpress', label: 'Options' },
      ]}
      onAccessibilityAction={({ nativeEvent }) =>
        nativeEvent.actionName === 'reply' ? onReply?.() : onHold()
      }
      style={styles.row}
      pressedStyle={{ opacity: 0.6 }}
    >
      {children}
    </Press>
  );
}

/** The text, with mentions of members in the accent colour. */
function MessageBody({ body, knownHandles }: { body: string; knownHandles: ReadonlySet<string> }) {
  // Counts the characters already drawn in this render, starting from 0 each time.
  let at = 0;
  return (
    <Text>
      {splitMentions(body, knownHandles).map(({ text, mention }) => {
        // The place where a piece starts serves as its key, so a name mentioned twice gets two
        // keys. Pieces of 3, 4 and 3 characters start at 0, 3 and 7.
        const key = at;
        at += text.length;
        return mention ? (
          <Text key={key} variant="bodyStrong" color={colors.accentInk}>
            {text}
          </Text>
        ) : (
          text
        );
      })}
    </Text>
  );
}

/**
 * A wash that fades in, stays a moment and fades out again each time `count` changes to something
 * other than 0.
 */
function Flash({ count, color }: { count: number; color: string }) {
  const opacity = useSharedValue(0);
  useEffect(() => {
    // A count of 0 means that nobody has asked for it yet. With reduced motion the opacity just
    // stays at 0.
    if (!count || reduceMotion()) return;
    opacity.value = withSequence(
      withTiming(1, { duration: duration.fast, easing }),
      withDelay(duration.slow, withTiming(0, { duration: duration.slow, easing })),
    );
  }, [count, opacity]);
  const shown = useAnimatedStyle(() => ({ opacity: opacity.value }));
  // Takes no touches, since it reaches beyond the row on all sides.
  return <Animated.View pointerEvents="none" style={[styles.flash, { backgroundColor: color }, shown]} />;
}

/**
 * Off Android the head keeps room on its right for the options button, which is placed over that
 * corner and takes no space itself. The name gets at most half the line, so that time, pin and
 * extras still fit.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', gap: space[3] },
  words: { flex: 1, gap: space[1] },
  head: {
    flexDirection: 'row',
    alignItems: 'center',
    columnGap: space[2],
    paddingRight: isAndroid ? 0 : space[6],
  },
  name: { maxWidth: '50%' },
  flash: {
    position: 'absolute',
    top: -space[2],
    right: -space[2],
    bottom: -space[2],
    left: -space[2],
    borderRadius: 10,
  },
  options: { position: 'absolute', top: 0, right: 0 },
});
