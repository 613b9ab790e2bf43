/*
 * Shows the people in the rotation as draggable rows and the others as faded rows that add them on
 * a press. The order belongs to the parent: this list only asks for changes through its callbacks.
 * It owns the three shared values of a drag and passes them to each `TurnRow`, so that the dragged
 * row can write them and its neighbours make room. When a drag ends, the row calls `commit` here.
 */
import { View, type ViewStyle } from 'react-native';
import { useSharedValue } from 'react-native-reanimated';
import { Avatar, colors, control, iconSize, radius, space, Text } from '@/ui';
import { Press } from '@/ui/controls/press';
import { Icon } from '@/ui/icons/icon';
import { withMoved } from './new-roster-rules';
import { NO_DRAG, TURN_ROW_H, type TurnPerson, TurnRow } from './turn-row';

type TurnOrderListProps = {
  people: readonly TurnPerson[];
  order: readonly string[];
  /** Adds a person at the end, or takes them out. */
  onToggle: (id: string) => void;
  /**
   * Receives the whole new order, and is not called when a row is dropped where it began.
   */
  onReorder: (order: string[]) => void;
};

/** Those who take turns, in an order that can be dragged, and below them those who could. */
export function TurnOrderList({ people, order, onToggle, onReorder }: TurnOrderListProps) {
  // One set for the whole list, which means that it describes one drag at a time.
  const fromIndex = useSharedValue(NO_DRAG);
  const toIndex = useSharedValue(NO_DRAG);
  const dragY = useSharedValue(0);

  // The drag values are cleared even if nothing moved; otherwise the row would go on counting as
  // dragged and the others would stay aside.
  function commit(from: number, to: number): void {
    if (from !== to) onReorder(withMoved(order, from, to));
    fromIndex.value = NO_DRAG;
    toIndex.value = NO_DRAG;
    dragY.value = 0;
  }

  // Follows `order`, not `people`. An id without a person yields an empty array, which `flatMap`
  // drops.
  const taking = order.flatMap((id) => people.find((person) => person.id === id) ?? []);
  return (
    <View style={{ borderRadius: radius.md, backgroundColor: colors.card, overflow: 'hidden' }}>
      {taking.map((person, index) => (
        <TurnRow
          key={person.id}
          person={person}
          index={index}
          count={order.length}
          fromIndex={fromIndex}
          toIndex={toIndex}
          dragY={dragY}
          onToggle={onToggle}
          onCommit={commit}
        />
      ))}
      {people
        .filter(({ id }) => !order.includes(id))
        .map((person) => (
          <Press
            key={person.id}
            label={`Add ${person.name} to the rotation`}
            onPress={() => onToggle(person.id)}
            style={addRow}
            pressedStyle={{ backgroundColor: colors.sunk }}
          >
            <Avatar id={person.id} name={person.name} imageUrl={person.avatarUrl} size="md" />
            <Text variant="bodyStrong" numberOfLines={1} style={{ flex: 1 }}>
              {person.name}
            </Text>
            <View style={addGlyph}>
              <Icon name="add" size={iconSize.md} color={colors.text} />
            </View>
          </Press>
        ))}
    </View>
  );
}

/**
 * As high as a `TurnRow`, so that a person who is added or removed leaves the list's rhythm as it
 * was.
 */
const addRow: ViewStyle = {
  height: TURN_ROW_H,
  flexDirection: 'row',
  alignItems: 'center',
  gap: space[3],
  paddingHorizontal: space[4],
  opacity: 0.62,
};

/**
 * The size of the numbered circle in `TurnRow`, here only outlined.
 */
const addGlyph: ViewStyle = {
  width: control.chip,
  height: control.chip,
  borderRadius: radius.full,
  borderWidth: 1,
  borderColor: colors.borderStrong,
  alignItems: 'center',
  justifyContent: 'center',
};
