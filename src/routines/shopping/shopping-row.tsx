/*
 * Shows a shopping item with its tick, its name and the face of whoever added it. The whole row
 * acts as one checkbox; the tick inside calls the same callback but is taken out of the keyboard's
 * tab order, so that an item is one stop and not two. The row holds no state: it hands the item to
 * its callbacks and waits for new props.
 */
import { memo } from 'react';
import { memberPhoto } from '@/core/groups/member-faces';
import { isPlaceholder } from '@/core/groups/members';
import { housemateName } from '@/core/groups/people';
import type { GroupMemberRecord } from '@/core/records';
import { FORMER_HOUSEMATE } from '@/money/person-labels';
import { hapticToggle } from '@/platform/haptics';
import { Avatar, colors, Text } from '@/ui';
import { ChecklistTick, TickRow } from '../tick-list';
import type { ShoppingItemRecord } from './shopping-data';

type ShoppingRowProps = {
  item: ShoppingItemRecord;
  /** Absent when they have left the house. */
  adder?: GroupMemberRecord;
  /** Still on its way to the list. */
  busy: boolean;
  /**
   * Takes the item, so that a list can pass one function to all rows; a new function at each
   * render would defeat the `memo` below.
   */
  onToggle: (item: ShoppingItemRecord) => void;
  /**
   * Reached through the row's own delete and through the accessibility action. That action is the
   * only one offered, so its handler does not look at the name.
   */
  onDelete: (item: ShoppingItemRecord) => void;
  /** Nothing follows in its card. */
  last?: boolean;
};

/** One thing on the list: a press anywhere ticks it off or puts it back. */
export const ShoppingRow = memo(function ShoppingRow({
  item,
  adder,
  busy,
  onToggle,
  onDelete,
  last = false,
}: ShoppingRowProps) {
  const { name, done } = item;
  // Used in the spoken label and for the avatar, so both still have a name when the adder is gone.
  const adderName = adder ? housemateName(adder) : FORMER_HOUSEMATE;
  return (
    <TickRow
      name={name}
      done={done}
      busy={busy}
      onDelete={() => onDelete(item)}
      last={last}
      role="checkbox"
      selected={done}
      label={`${name}. Added by ${adderName}`}
      onPress={() => {
        // Belongs to a press on the row; the accessibility action for deleting does not pass here.
        hapticToggle();
        onToggle(item);
      }}
      accessibilityActions={[{ name: 'delete', label: 'Delete' }]}
      onAccessibilityAction={() => onDelete(item)}
      tick={
        <ChecklistTick
          done={done}
          onToggle={() => onToggle(item)}
          label={done ? `Put ${name} back on the list` : `Tick off ${name}`}
          tint={colors.accent}
          tabIndex={-1}
        />
      }
      aside={
        <Avatar
          size="xs"
          id={item.added_by}
          name={adderName}
          imageUrl={memberPhoto(adder)}
          placeholder={isPlaceholder(adder?.profile)}
          nameOnLongPress
        />
      }
    >
      <Text
        numberOfLines={3}
        color={done ? colors.textMuted : colors.text}
        style={done && { textDecorationLine: 'line-through' }}
      >
        {name}
      </Text>
    </TickRow>
  );
});
