/*
 * Draws one line of the checklist with its tick, title, thumbnail and a caption about the last
 * person to act on it. The row keeps no state: it works out its looks from the item and hands the
 * item back through the callbacks. Pressing the row opens the item, while the tick toggles it;
 * toggling and deleting are also offered as accessibility actions. It is memoised, so it is drawn
 * again only when a prop changes identity.
 */
import { memo } from 'react';
import { Image } from 'react-native';
import { memberPhoto } from '@/core/groups/member-faces';
import { isPlaceholder } from '@/core/groups/members';
import type { GroupMemberRecord } from '@/core/records';
import type { NameOf } from '@/money/person-labels';
import { Avatar, colors, Row, space, Text } from '@/ui';
import { nameLines } from '@/ui/base/font-scale';
import { ChecklistTick, TickRow } from '../tick-list';
import { type ChecklistItemRecord, isDone, metaLine } from './checklist-rules';

type ChecklistRowProps = {
  item: ChecklistItemRecord;
  me: string;
  nameOf: NameOf;
  memberOf: (userId: string) => GroupMemberRecord | undefined;
  /** The newest photo. */
  thumbUrl: string | null;
  /** Still on its way to the list. */
  busy: boolean;
  /**
   * The callbacks take the item, so the parent can pass the same function to every row. A new
   * arrow function for each row would make the memo useless.
   */
  onToggle: (item: ChecklistItemRecord) => void;
  onOpen: (item: ChecklistItemRecord) => void;
  onDelete: (item: ChecklistItemRecord) => void;
  /** Nothing follows in its card. */
  last?: boolean;
};

/** One thing to pack: its tick, its words, and who did what with it. */
export const ChecklistRow = memo(function ChecklistRow({
  item,
  me,
  nameOf,
  memberOf,
  thumbUrl,
  busy,
  onToggle,
  onOpen,
  onDelete,
  last = false,
}: ChecklistRowProps) {
  const { title } = item;
  const done = isDone(item);
  // For a done item this is whoever ticked it, or the adder if done_by is missing; for an open one
  // it is the adder. Ticked five minutes ago by the viewer, it gives "Ticked by You · 5m".
  const { who, line } = metaLine(item, me, nameOf);
  // Undefined when the person isn't found; the avatar then falls back to the name from nameOf.
  const member = memberOf(who);
  return (
    <TickRow
      name={title}
      done={done}
      busy={busy}
      onDelete={() => onDelete(item)}
      last={last}
      label={`${title}${done ? ', done' : ''}. ${line}${thumbUrl ? '. Has a photo' : ''}`}
      accessibilityHint="Opens the item."
      onPress={() => onOpen(item)}
      accessibilityActions={[
        { name: 'toggle', label: done ? 'Mark not done' : 'Mark done' },
        { name: 'delete', label: 'Delete' },
      ]}
      onAccessibilityAction={({ nativeEvent }) =>
        nativeEvent.actionName === 'toggle' ? onToggle(item) : onDelete(item)
      }
      tick={
        <ChecklistTick
          done={done}
          onToggle={() => onToggle(item)}
          label={done ? `Mark ${title} not done` : `Mark ${title} done`}
        />
      }
      aside={
        thumbUrl && (
          <Image source={{ uri: thumbUrl }} alt="" style={{ width: 32, height: 32, borderRadius: 6 }} />
        )
      }
    >
      <Text
        variant="title3"
        numberOfLines={3}
        color={done ? colors.textMuted : colors.text}
        style={done && { textDecorationLine: 'line-through' }}
      >
        {title}
      </Text>
      <Row style={{ gap: space[1] }}>
        <Avatar
          size={14}
          id={who}
          name={member?.full_name || nameOf(who)}
          imageUrl={memberPhoto(member)}
          placeholder={isPlaceholder(member?.profile)}
        />
        <Text
          variant="caption"
          color={colors.textFaint}
          numberOfLines={nameLines()}
          style={{ flexShrink: 1 }}
        >
          {line}
        </Text>
      </Row>
    </TickRow>
  );
});
