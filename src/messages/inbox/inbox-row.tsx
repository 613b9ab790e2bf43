/*
 * Draws one notification as a pressable row with a face or an icon, the title, the time and the
 * body. `isUnread` decides the colours and the spoken label, and a known name decides between
 * `Avatar` and `Sign`. The row changes nothing itself: a press goes to `onPress`, and the row
 * looks read once it is given an item that is.
 */
import { StyleSheet, View } from 'react-native';
import { type InboxNotificationRecord, isUnread } from '@/core/inbox/notifications';
import { sentence } from '@/money/text';
import { alertWhenLabel } from '@/money/when-label';
import { Avatar, avatarSize, colors, control, HoviIconTile, IconTile, radius, space, Text } from '@/ui';
import { nameLines, useLargeLetters } from '@/ui/base/font-scale';
import { Press } from '@/ui/controls/press';
import type { IconName } from '@/ui/icons/icon';

const ICONS: Readonly<Record<string, IconName>> = {
  expenses: 'receipt-outline',
  approvals: 'create-outline',
  friends: 'people-outline',
  settlements: 'swap-horizontal-outline',
  alerts: 'megaphone-outline',
  house: 'home-outline',
  invite: 'mail-open-outline',
  meal: 'restaurant-outline',
  roster: 'calendar-outline',
  announcement: 'information-circle-outline',
  news: 'sparkles-outline',
  social: 'person-add-outline',
  comments: 'chatbubble-ellipses-outline',
  nudges: 'hand-left-outline',
  'chat-help': 'help-buoy-outline',
  'chat-idea': 'bulb-outline',
  'chat-bug': 'bug-outline',
};
/**
 * Looks at own keys only, so a kind such as 'toString' gets the bell and not a function inherited
 * from the prototype.
 */
const iconOf = (kind: string): IconName =>
  Object.hasOwn(ICONS, kind) ? ICONS[kind]! : 'notifications-outline';

type InboxRowProps = {
  item: InboxNotificationRecord;
  /** The person behind it, where one is known. */
  name?: string;
  /**
   * Used only together with `name`; without a name the row draws `Sign` and the photo is ignored.
   */
  avatarUrl?: string;
  onPress: () => void;
};

export function InboxRow({ item, name, avatarUrl, onPress }: InboxRowProps) {
  // On screen only the colours tell unread from read, so the spoken label adds ", unread" to the
  // title.
  const unread = isUnread(item);
  // With large letters the title and the time no longer share a line: the row layout and the
  // title's flex are dropped together, and the time falls below.
  const timeBelow = useLargeLetters();
  return (
    <Press
      label={`${sentence(`${item.title}${unread ? ', unread' : ''}`)} ${item.body}`}
      onPress={onPress}
      style={[styles.row, unread ? styles.unread : styles.read]}
      pressedStyle={{ opacity: 0.75 }}
    >
      {name ? <Avatar size="xs" name={name} imageUrl={avatarUrl} /> : <Sign item={item} />}
      <View style={styles.words}>
        <View style={!timeBelow && styles.firstLine}>
          <Text numberOfLines={nameLines(3)} style={!timeBelow && styles.title}>
            {item.title}
          </Text>
          <Text variant="caption" color={colors.textFaint}>
            {alertWhenLabel(item.created_at)}
          </Text>
        </View>
        <Text variant="caption" color={colors.textMuted} numberOfLines={1 + nameLines()}>
          {item.body}
        </Text>
      </View>
    </Press>
  );
}

/** What stands for a row without a person: the maker's mark, or its kind. */
function Sign({ item: { actor_id, kind } }: { item: InboxNotificationRecord }) {
  // A row with an `actor_id` gets here only when no name was found for that person; it shows the
  // icon of its kind, as chats do. With neither, the brand mark stands in whatever the kind, so a
  // 'news' row without an actor doesn't show its own icon.
  if (actor_id || kind.startsWith('chat-')) return <IconTile icon={iconOf(kind)} size={avatarSize.xs} />;
  return (
    <HoviIconTile
      icon="hovi-brand"
      background={colors.accent}
      tint={colors.onAccent}
      size={avatarSize.xs}
      active
    />
  );
}

/**
 * The unread border is transparent and not left out, so a row keeps its size when it turns read.
 */
const styles = StyleSheet.create({
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: space[3],
    minHeight: control.target,
    paddingVertical: space[3],
    paddingHorizontal: space[4],
    marginBottom: space[2],
    borderRadius: radius.md,
    borderWidth: 1,
  },
  unread: { backgroundColor: colors.accentWash, borderColor: 'transparent' },
  read: { backgroundColor: colors.card, borderColor: colors.hairline },
  words: { flex: 1 },
  firstLine: { flexDirection: 'row', alignItems: 'baseline', gap: space[2] },
  title: { flex: 1 },
});
