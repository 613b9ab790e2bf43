/*
 * Draws one person's place in the rotation and lets a handle drag it. The row under the finger
 * writes the shared drag values; every row reads them in its animated style, either to follow the
 * finger or to step aside by one row. On release the row first moves to its landing place, and
 * only then is the list asked to commit, which changes the order and clears the drag. Screen
 * readers get up and down actions that commit directly.
 */
import { useMemo, useState } from 'react';
import { View, type ViewStyle } from 'react-native';
import { Gesture, GestureDetector } from 'react-native-gesture-handler';
import Animated, {
  type SharedValue,
  useAnimatedStyle,
  withSpring,
  withTiming,
} from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { Avatar, colors, control, iconSize, radius, space, Text } from '@/ui';
import { duration, easing, ms, reduceMotion, spring } from '@/ui/base/motion';
import { useSteady } from '@/ui/base/use-steady';
import { Press } from '@/ui/controls/press';
import { Icon } from '@/ui/icons/icon';

/**
 * Both the height of a row and the unit in which a drag is measured: rows of another height would
 * break the reckoning of places.
 */
export const TURN_ROW_H = 64;
/** In place of an index: nothing is being dragged. */
export const NO_DRAG = -1;

export type TurnPerson = { id: string; name: string; avatarUrl: string | null };

type TurnRowProps = {
  person: TurnPerson;
  index: number;
  count: number;
  /** The list's drag: whose row, over which place, and how far from its own. */
  fromIndex: SharedValue<number>;
  /**
   * The place where the row would land; it stays within 0 and `count - 1`.
   */
  toIndex: SharedValue<number>;
  dragY: SharedValue<number>;
  onToggle: (id: string) => void;
  /**
   * Must also reset the drag values, since a successful drag leaves them set.
   */
  onCommit: (from: number, to: number) => void;
};

/** A person's turn, with a handle that drags it to another place. */
export function TurnRow({ person, index, count, onToggle, onCommit, ...drag }: TurnRowProps) {
  const { fromIndex, toIndex, dragY } = drag;
  // Passed as an initialiser, so it is read once, when the row mounts.
  const [still] = useState(reduceMotion);
  // The list makes a new `onCommit` at each render, while the memo below compares `commit` by
  // identity.
  const commit = useSteady(onCommit);

  // Kept between renders, and rebuilt when the row's index or the number of rows changes, since
  // the handlers capture both.
  const pan = useMemo(
    () =>
      Gesture.Pan()
        .minDistance(0)
        .onStart(() => {
          fromIndex.value = index;
          toIndex.value = index;
          dragY.value = 0;
        })
        .onUpdate(({ translationY }) => {
          dragY.value = translationY;
          // Half a row is enough to change place. From index 1, a drag of 100 gives 1 + 100 / 64 =
          // 2.56, rounded to 3; in a list of three the next line limits that to 2.
          const over = Math.round(index + translationY / TURN_ROW_H);
          const place = Math.min(Math.max(over, 0), count - 1);
          if (toIndex.value !== place) toIndex.value = place;
        })
        .onFinalize((_event, success) => {
          const from = fromIndex.value;
          const to = toIndex.value;
          // A gesture that failed, was cancelled or never started puts everything back without a
          // commit.
          if (!success || from === NO_DRAG) {
            fromIndex.value = NO_DRAG;
            toIndex.value = NO_DRAG;
            dragY.value = 0;
            return;
          }
          // Measured from the row's own place: from 0 to 2 it is 128, from 2 to 1 it is -64.
          const landing = (to - from) * TURN_ROW_H;
          if (still) {
            dragY.value = landing;
            // The gesture's handlers run on the UI thread, while the commit sets React state and
            // has to run on the JavaScript thread.
            scheduleOnRN(commit, from, to);
          } else {
            // The commit waits for the spring, so that the order does not change while the row is
            // still on its way.
            dragY.value = withSpring(landing, spring, () => scheduleOnRN(commit, from, to));
          }
        }),
    [fromIndex, toIndex, dragY, index, count, still, commit],
  );

  const slide = ms(duration.fast);
  const place = useAnimatedStyle(() => {
    const from = fromIndex.value;
    const to = toIndex.value;
    // Every branch returns the same keys, so a row that is let go also gets its old layer and
    // colour back.
    const row = (translateY: number, dragged = false) => ({
      zIndex: dragged ? 1 : 0,
      backgroundColor: dragged ? colors.sunk : colors.card,
      transform: [{ translateY }],
    });
    // Without animation: after a commit the rows are laid out in their new places, and a slide
    // back to 0 would move them a second time.
    if (from === NO_DRAG) return row(0);
    if (from === index) return row(dragY.value, true);
    // Rows between the old and the new place close the gap. With a drag from 0 to 2, rows 1 and 2
    // go up by 64; from 2 to 0, rows 0 and 1 go down by 64; those outside stay.
    const aside = from < index && index <= to ? -TURN_ROW_H : to <= index && index < from ? TURN_ROW_H : 0;
    return row(withTiming(aside, { duration: slide, easing }));
  });

  return (
    <Animated.View style={[rowLook, place]}>
      <Avatar id={person.id} name={person.name} imageUrl={person.avatarUrl} size="md" />
      <Text variant="bodyStrong" numberOfLines={1} style={{ flex: 1 }}>
        {person.name}
      </Text>
      <Press
        label={`Remove ${person.name} from the rotation`}
        onPress={() => onToggle(person.id)}
        reach={4}
        style={placeLook}
        pressedStyle={{ opacity: 0.6 }}
      >
        <Text variant="bodyStrong" color={colors.onAccent} tabular>
          {index + 1}
        </Text>
      </Press>
      <GestureDetector gesture={pan}>
        <View
          accessible
          aria-label={`Reorder ${person.name}`}
          accessibilityActions={[
            { name: 'up', label: 'Move up' },
            { name: 'down', label: 'Move down' },
          ]}
          onAccessibilityAction={({ nativeEvent }) => {
            // Moves by one place; at either end the check below ignores the action.
            const to = index + (nativeEvent.actionName === 'up' ? -1 : 1);
            if (to >= 0 && to < count) onCommit(index, to);
          }}
          style={handleLook}
        >
          <Icon name="reorder-three-outline" size={iconSize.lg} color={colors.textMuted} />
        </View>
      </GestureDetector>
    </Animated.View>
  );
}

/**
 * No padding on the right, so that the handle reaches the edge.
 */
const rowLook: ViewStyle = {
  height: TURN_ROW_H,
  flexDirection: 'row',
  alignItems: 'center',
  gap: space[3],
  paddingLeft: space[4],
};

const placeLook: ViewStyle = {
  width: control.chip,
  height: control.chip,
  borderRadius: radius.full,
  backgroundColor: colors.accent,
  alignItems: 'center',
  justifyContent: 'center',
};

/**
 * Fills the row's height, which makes the area to grab larger than the icon.
 */
const handleLook: ViewStyle = {
  width: 48,
  height: TURN_ROW_H,
  alignItems: 'center',
  justifyContent: 'center',
};
