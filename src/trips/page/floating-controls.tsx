/*
 * Floats two controls over the trip's page: a pill that opens the talk, with a dot when something
 * is unread, and a plus menu for scanning or typing in an expense. Both follow one shared flag,
 * which scrolling sets and clears and which focus clears too. An animated style turns the flag
 * into a shift downwards, so hiding never unmounts them.
 */
import { router } from 'expo-router';
import { StyleSheet, View } from 'react-native';
import Animated, {
  type SharedValue,
  useAnimatedReaction,
  useAnimatedStyle,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import {
  colors,
  control,
  elevation,
  iconSize,
  PAGE_PAD,
  pressedOpacity,
  radius,
  space,
  Text,
  TightText,
} from '@/ui';
import { duration, motion } from '@/ui/base/motion';
import { GooeyPlusMenu } from '@/ui/controls/plus-menu';
import { Press } from '@/ui/controls/press';
import { HoviIcon } from '@/ui/icons/hovi-icon';
import { Icon } from '@/ui/icons/icon';

/** How far the page moves one way before the controls go or come back. */
const FAB_TRAVEL = 24;
const FAB_TIMING = motion.timing(duration.fast);

type FloatingControlsProps = {
  tripId: string;
  /** How far the page has scrolled. */
  offset: Readonly<SharedValue<number>>;
  /**
   * While true, the controls jump to their place instead of gliding.
   */
  reduced: Readonly<SharedValue<boolean>>;
  unread: boolean;
};

/** Adding an expense, and the trip's talk; out of the way while the page is read downwards. */
export function FloatingControls({ tripId, offset, reduced, unread }: FloatingControlsProps) {
  const { bottom } = useSafeAreaInsets();
  const hidden = useHiddenByScroll(offset);
  // The pill stands PAGE_PAD and the inset above the bottom edge and is control.fab high, so this
  // shift puts its top 24 below that edge.
  const away = PAGE_PAD + control.fab + 24 + bottom;
  const moved = useAnimatedStyle(() => {
    const y = hidden.value ? away : 0;
    return { transform: [{ translateY: reduced.value ? y : withTiming(y, FAB_TIMING) }] };
  });
  const params = { group: tripId };

  return (
    <View
      // The keyboard finds them also while they are out of the way.
      onFocus={() => {
        // The anchor can stay: while hidden it holds the lowest point reached, so hiding again
        // takes a further move down of more than FAB_TRAVEL.
        hidden.value = false;
      }}
      style={styles.layer}
    >
      <Animated.View
        style={[
          {
            position: 'absolute',
            right: PAGE_PAD + control.fab + space[3],
            bottom: PAGE_PAD + bottom,
            borderRadius: radius.full,
          },
          elevation.float,
          moved,
        ]}
      >
        <Press
          label={unread ? 'Comms, new messages' : 'Comms'}
          onPress={() => router.push({ pathname: '/trip-comms', params })}
          style={{
            flexDirection: 'row',
            alignItems: 'center',
            gap: space[2],
            height: control.fab,
            paddingHorizontal: space[5],
            borderRadius: radius.full,
            backgroundColor: colors.card,
          }}
          pressedStyle={{ opacity: pressedOpacity, transform: [{ scale: 0.98 }] }}
        >
          <Icon name="chatbubbles-outline" size={iconSize.md} color={colors.text} />
          <TightText>
            <Text variant="bodyStrong">Comms</Text>
          </TightText>
          {unread && (
            <View style={{ width: 8, height: 8, borderRadius: 4, backgroundColor: colors.tripAccent }} />
          )}
        </Press>
      </Animated.View>
      <GooeyPlusMenu
        label="Add expense"
        hidden={hidden}
        style={moved}
        options={[
          {
            key: 'scan',
            label: 'Scan receipt',
            icon: (color, size) => <HoviIcon name="scan-receipt" color={color} size={size} />,
            onPress: () => router.push({ pathname: '/scan-receipt', params }),
          },
          {
            key: 'manual',
            label: 'Enter manually',
            icon: (color, size) => <Icon name="create-outline" color={color} size={size} />,
            onPress: () => router.push({ pathname: '/add-expense', params }),
          },
        ]}
      />
    </View>
  );
}

/** Hides what floats when the page has moved down for a while, and shows it again on the way up. */
function useHiddenByScroll(offset: Readonly<SharedValue<number>>) {
  const hidden = useSharedValue(false);
  /** The furthest point in the direction that changes nothing. */
  const anchor = useSharedValue(0);
  useAnimatedReaction(
    () => offset.value,
    (now) => {
      // At the top, or pulled beyond it to a negative offset, the controls show whatever came
      // before, and counting starts anew.
      if (now <= 0) {
        hidden.value = false;
        anchor.value = 0;
        return;
      }
      // Counts towards the next change: downwards while shown, upwards while hidden. Shown with
      // the anchor at 100, the page at 124 changes nothing, but 125 hides the controls and becomes
      // the anchor; going back up, 101 is too little and 100 shows them.
      const moved = hidden.value ? anchor.value - now : now - anchor.value;
      if (moved > FAB_TRAVEL) hidden.value = !hidden.value;
      // A negative move goes the other way and takes the anchor along, so the distance counts from
      // the turning point. Smaller moves towards a change must leave the anchor alone, or slow
      // scrolling would never add up to one.
      if (moved > FAB_TRAVEL || moved < 0) anchor.value = now;
    },
  );
  return hidden;
}

/**
 * The layer covers the whole page; box-none lets touches beside the controls through to what lies
 * below.
 */
const styles = StyleSheet.create({ layer: { position: 'absolute', inset: 0, pointerEvents: 'box-none' } });
