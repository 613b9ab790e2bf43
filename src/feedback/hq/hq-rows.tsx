/*
 * Draws the staff's entries to the support chats and announcements, and the row for a single
 * conversation. The support entry fetches its own waiting count whenever its screen gains focus,
 * whereas a conversation row takes all it shows from `thread` and leaves the press to its parent.
 * Wording, badges and icons come from the shared helpers, so that a row mostly arranges them and
 * joins them into one spoken label.
 */
import { router } from 'expo-router';
import { View } from 'react-native';
import { alertWhenLabel } from '@/money/when-label';
import {
  Avatar,
  colors,
  control,
  iconSize,
  ListRow,
  MAX_FONT_SCALE_TIGHT,
  Row,
  radius,
  space,
  Text,
} from '@/ui';
import { Press } from '@/ui/controls/press';
import { Icon } from '@/ui/icons/icon';
import { useHqWaitingCount } from './hq-service';
import {
  type HqThread,
  hqBadge,
  hqHandle,
  hqKindIcon,
  hqKindLabel,
  hqPersonName,
  hqPreview,
  hqStatus,
} from './hq-words';

/** The settings' way to the support chats, with how many wait. */
export function HqSupportRow({ first }: { first?: boolean }) {
  // The hook gives 0 until the count is known, and also when fetching it fails, so neither case
  // can be told from an empty queue here.
  const waiting = useHqWaitingCount(true);
  return (
    <ListRow
      first={first}
      icon="chatbubbles-outline"
      title="Support"
      caption="Every Chat with us thread"
      value={hqBadge(waiting) && <HqCountPill count={waiting} />}
      onPress={() => router.push('/hq/support')}
    />
  );
}

export function HqAnnouncementsRow({ first }: { first?: boolean }) {
  return (
    <ListRow
      first={first}
      icon="pulse-outline"
      title="Announcements"
      caption="What went out, and the reactions"
      onPress={() => router.push('/hq/announcements')}
    />
  );
}

/**
 * Used as the least width and height, not as a fixed size: short text sits in a circle, and longer
 * text widens it into a pill.
 */
const PILL = 20;

function HqCountPill({ count }: { count: number }) {
  // The badge text, not the raw count, is both drawn and read out, so the two can't differ.
  // Without a badge nothing is rendered.
  const badge = hqBadge(count);
  if (!badge) return null;
  return (
    <View
      accessible
      accessibilityLabel={`${badge} waiting`}
      style={{
        alignSelf: 'flex-start',
        minWidth: PILL,
        minHeight: PILL,
        alignItems: 'center',
        justifyContent: 'center',
        paddingHorizontal: space[1],
        borderRadius: radius.full,
        backgroundColor: colors.accent,
      }}
    >
      <Text variant="caption" color={colors.onAccent} maxFontSizeMultiplier={MAX_FONT_SCALE_TIGHT}>
        {badge}
      </Text>
    </View>
  );
}

/**
 * The dot is hidden from screen readers, because the row's label already says "waiting".
 */
const DOT = 8;

/** One conversation in the staff's list. */
export function HqThreadRow({ thread, onPress }: { thread: HqThread; onPress: () => void }) {
  const name = hqPersonName(thread);
  const handle = hqHandle(thread);
  const status = hqStatus(thread);
  const preview = hqPreview(thread);
  const kind = hqKindLabel(thread.kind);
  // Dropping empty parts keeps stray spaces out: a person called Ada with no handle is read as
  // "Ada".
  const who = [name, handle].filter(Boolean).join(' ');
  // Parts that are false or empty fall out before the join. A waiting thread with the kind label
  // "Bug" and no status gives "Bug, waiting", so the row is read as the person, then that, then
  // the preview.
  const state = [kind, thread.waiting && 'waiting', status].filter(Boolean).join(', ');
  // In the first line a long name may shrink, while the handle takes the remaining width even when
  // it is empty. That pushes the dot and the time to the right edge.
  return (
    <Press
      label={`${who}, ${state}. ${preview}`}
      onPress={onPress}
      style={{
        minHeight: control.target,
        flexDirection: 'row',
        gap: space[3],
        padding: space[4],
        marginBottom: space[2],
        borderWidth: 1,
        borderColor: colors.hairline,
        borderRadius: radius.md,
        backgroundColor: colors.card,
      }}
      pressedStyle={{ opacity: 0.75 }}
    >
      <HqFace thread={thread} />
      <View style={{ flex: 1, gap: space[1] }}>
        <Row style={{ gap: space[2] }}>
          <Text variant="bodyMedium" numberOfLines={1} style={{ flexShrink: 1 }}>
            {name}
          </Text>
          <Text variant="caption" color={colors.textFaint} numberOfLines={1} style={{ flex: 1 }}>
            {handle}
          </Text>
          {thread.waiting && (
            <View
              aria-hidden
              style={{ width: DOT, height: DOT, borderRadius: radius.full, backgroundColor: colors.accent }}
            />
          )}
          <Text variant="caption" color={colors.textFaint}>
            {alertWhenLabel(thread.last_message_at)}
          </Text>
        </Row>
        <Row style={{ gap: space[1] }}>
          <Icon name={hqKindIcon(thread.kind)} size={iconSize.sm} color={colors.textMuted} />
          <Text variant="caption">{[kind, status].filter(Boolean).join(' · ')}</Text>
          {preview !== '' && (
            <Text variant="caption" color={colors.textMuted} numberOfLines={1} style={{ flex: 1 }}>
              {`· ${preview}`}
            </Text>
          )}
        </Row>
      </View>
    </Press>
  );
}

/** Whose conversation it is. */
export function HqFace({ thread }: { thread: HqThread }) {
  // `person` can be absent, in which case id and image are undefined and only the name from
  // `hqPersonName` is left. The placeholder depends on `deleted`, not on whether a person is
  // there.
  return (
    <Avatar
      size="xs"
      id={thread.person?.id}
      name={hqPersonName(thread)}
      imageUrl={thread.person?.avatar_url}
      placeholder={thread.deleted}
    />
  );
}
