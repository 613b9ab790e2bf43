/*
 * Draws one alert as a pressable card: its words, who posted it and when, its end, and a footer
 * with views and reactions. What depends on the house's members, such as names, photos and seen
 * counts, is worked out by the caller; the rest is derived here from the alert. An ended alert is
 * faded and loses its footer. The same values also make up the one sentence that a screen reader
 * gets for the whole card.
 */
import { StyleSheet, View } from 'react-native';
import { sentence } from '@/money/text';
import { alertWhenLabel } from '@/money/when-label';
import { Avatar, AvatarStack, colors, pressedOpacity, radius, space, Text } from '@/ui';
import { nameLines, useLargeLetters } from '@/ui/base/font-scale';
import { Press } from '@/ui/controls/press';
import { alertEndsLabel, type HouseAlertRecord, isAlertExpired, reactionCounts } from './alert-rules';

const ENDED_OPACITY = 0.6;
/**
 * Limits the faces only; the text beside them still gives the full count, so six viewers show as
 * four faces and "6 of 7 seen".
 */
const MOST_FACES = 4;

type AlertRowProps = {
  alert: HouseAlertRecord;
  viewerId: string;
  /** The sender's. */
  name: string;
  shortName: string;
  avatarUrl: string | null;
  seenPeople: { name: string; avatarUrl: string | null }[];
  /**
   * `total` is the number the text measures against; at 0 the spoken text leaves the count out.
   */
  seen: { seen: number; total: number };
  onPress: () => void;
};

export function AlertRow({
  alert,
  viewerId,
  name,
  avatarUrl,
  seenPeople,
  seen,
  onPress,
  ...props
}: AlertRowProps) {
  const ended = isAlertExpired(alert);
  const reactions = reactionCounts(alert);
  const ends = alertEndsLabel(alert.expires_at);
  const who = alert.sender === viewerId ? 'You' : props.shortName;
  const when = alertWhenLabel(alert.created_at);
  // With large letters the end label gets a line of its own, as it would squeeze the sender and
  // the time beside it.
  const endsBelow = useLargeLetters();
  // Built once and placed in one of two spots below; null when the alert has no end.
  const end = ends && (
    <Text variant="caption" color={colors.textMuted}>
      {ends}
    </Text>
  );
  // One reaction is enough for a footer, even when nobody is counted as having seen the alert.
  const footer = !ended && (seen.seen > 0 || reactions.length > 0);
  // Kept as a number because pressing multiplies it: an ended card goes from 0.6 to 0.6 times the
  // pressed opacity, and so still dims under the finger.
  const opacity = ended ? ENDED_OPACITY : 1;
  // Parts that don't apply are null or false and are filtered out before joining, which keeps
  // stray words and spaces out of the label.
  const spoken = [
    `${sentence(alert.body)} ${who} posted it ${when}.`,
    ends && `${ends}.`,
    footer && seen.total > 0 && `${seen.seen} of ${seen.total} seen.`,
  ];

  return (
    <Press
      label={spoken.filter(Boolean).join(' ')}
      onPress={onPress}
      style={[styles.card, { opacity }]}
      pressedStyle={{ opacity: opacity * pressedOpacity }}
    >
      <Text variant="title3" numberOfLines={nameLines(3)}>
        {alert.body}
      </Text>
      <View style={styles.meta}>
        <Avatar size="xs" name={name} imageUrl={avatarUrl} />
        <Text variant="caption" color={colors.textMuted} numberOfLines={nameLines()} style={styles.free}>
          {`${who} · ${when}`}
        </Text>
        {!endsBelow && end}
      </View>
      {endsBelow && end}
      {footer && (
        <View style={styles.footer}>
          <View style={styles.seen}>
            {seen.seen > 0 && (
              <>
                <AvatarStack size="xs" people={seenPeople.slice(0, MOST_FACES)} />
                <Text variant="caption" color={colors.textMuted} numberOfLines={1}>
                  {`${seen.seen} of ${seen.total} seen`}
                </Text>
              </>
            )}
          </View>
          {reactions.map(({ emoji, count }) => (
            <View key={emoji} style={styles.reaction}>
              <Text variant="caption">{emoji}</Text>
              <Text variant="caption" color={colors.textMuted}>
                {count}
              </Text>
            </View>
          ))}
        </View>
      )}
    </Press>
  );
}

/**
 * `seen` grows even when it is empty, which keeps the reactions at the right edge of the footer.
 */
const styles = StyleSheet.create({
  card: {
    padding: space[4],
    marginBottom: space[3],
    borderRadius: radius.md,
    borderWidth: 1,
    borderColor: colors.border,
    backgroundColor: colors.card,
  },
  meta: { flexDirection: 'row', alignItems: 'center', gap: space[2], marginTop: space[2] },
  free: { flex: 1 },
  footer: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    gap: space[2],
    marginTop: space[3],
    paddingTop: space[3],
    borderTopWidth: StyleSheet.hairlineWidth,
    borderTopColor: colors.border,
  },
  seen: { flexGrow: 1, flexDirection: 'row', alignItems: 'center', gap: space[2] },
  reaction: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: space[1],
    height: 24,
    paddingHorizontal: space[2],
    borderRadius: radius.full,
    backgroundColor: colors.sunk,
  },
});
