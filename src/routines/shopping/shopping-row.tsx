import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { memberPhoto } from '@/core/groups/member-faces';
import { isPlaceholder } from '@/core/groups/members';
import type { GroupMemberRecord } from '@/core/records';
import { hapticToggle } from '@/platform/haptics';
import { Avatar, colors, space, Text } from '@/ui';
import { Press } from '@/ui/controls/press';
import { ChecklistTick, ROW_MIN, RowHairline, SwipeToDelete, TICK_SIZE, useTickedFade } from '../tick-list';
import type { ShoppingItemRecord } from './shopping-data';

type ShoppingRowProps = {
  item: ShoppingItemRecord;
  /** Absent when they have left the house. */
  adder?: GroupMemberRecord;
  onToggle: (item: ShoppingItemRecord) => void;
  onDelete: (item: ShoppingItemRecord) => void;
  /** Nothing follows in its card. */
  last?: boolean;
};

/** One thing on the list: a press anywhere ticks it off or puts it back. */
export const ShoppingRow = memo(function ShoppingRow({
  item,
  adder,
  onToggle,
  onDelete,
  last = false,
}: ShoppingRowProps) {
  const { name, done } = item;
  const adderName = adder?.profile?.name?.trim() || 'Former housemate';
  const fade = useTickedFade(done);
  return (
    <>
      <SwipeToDelete label={`Delete ${name}`} onDelete={() => onDelete(item)}>
        <Press
          role="checkbox"
          selected={done}
          label={`${name}. Added by ${adderName}`}
          onPress={() => {
            hapticToggle();
            onToggle(item);
          }}
          accessibilityActions={[{ name: 'delete', label: 'Delete' }]}
          onAccessibilityAction={() => onDelete(item)}
          style={styles.row}
          pressedStyle={{ backgroundColor: colors.sunk }}
        >
          <Animated.View style={[{ flex: 1 }, fade]}>
            <Text
              numberOfLines={3}
              color={done ? colors.textMuted : colors.text}
              style={done && { textDecorationLine: 'line-through' }}
            >
              {name}
            </Text>
          </Animated.View>
          <Avatar
            size="xs"
            id={item.added_by}
            name={adderName}
            imageUrl={memberPhoto(adder)}
            placeholder={isPlaceholder(adder?.profile)}
            nameOnLongPress
          />
        </Press>
        {/* Beside the row and not within it: one control must not hold another. */}
        <View style={styles.tick}>
          <ChecklistTick
            done={done}
            onToggle={() => onToggle(item)}
            label={done ? `Put ${name} back on the list` : `Tick off ${name}`}
            tint={colors.accent}
            tabIndex={-1}
          />
        </View>
      </SwipeToDelete>
      {!last && <RowHairline />}
    </>
  );
});

const styles = StyleSheet.create({
  row: {
    minHeight: ROW_MIN,
    flexDirection: 'row',
    alignItems: 'center',
    gap: space[3],
    paddingVertical: space[2],
    paddingLeft: space[4] + TICK_SIZE + space[3],
    paddingRight: space[4],
    backgroundColor: colors.card,
    // The card would cut off a focus ring around the row.
    outlineOffset: -2,
  },
  tick: {
    position: 'absolute',
    left: space[4],
    top: 0,
    bottom: 0,
    justifyContent: 'center',
    pointerEvents: 'box-none',
  },
});
