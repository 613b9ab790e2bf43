import { memo } from 'react';
import { View } from 'react-native';
import Animated from 'react-native-reanimated';
import { memberPhoto } from '@/core/groups/member-faces';
import { isPlaceholder } from '@/core/groups/members';
import type { GroupMemberRecord } from '@/core/records';
import { hapticToggle } from '@/platform/haptics';
import { Avatar, colors, Text } from '@/ui';
import { Press } from '@/ui/controls/press';
import {
  besideTick,
  ChecklistTick,
  RowHairline,
  SwipeToDelete,
  tickPlace,
  useTickedFade,
} from '../tick-list';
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
          style={besideTick}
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
        <View style={tickPlace}>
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
