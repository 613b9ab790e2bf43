/*
 * Welcomes a new member with the trip's ticket, three tips and a button that opens the trip.
 * `TripYoureIn` draws the page and fetches nothing: the ticket, the person and the `opening` state
 * come from the caller, and a press goes back to it through `onOpen`. `useArrival` supplies two
 * animated styles for the ticket, one for the new face and one for the stamp. Their clock starts
 * at mounting, so the page should be mounted when the ticket is ready and not before.
 */
import { StatusBar } from 'expo-status-bar';
import { useEffect, useState } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withDelay, withTiming } from 'react-native-reanimated';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { Cta, Glyph24, INK, MARIGOLD, MUTED, T, WHITE } from '@/first-run/story-kit';
import { hapticSlideCommit } from '@/platform/haptics';
import { duration, motion, reduceMotion, STAMP_DROP } from '@/ui/base/motion';
import { StepView } from '@/ui/base/step-view';
import { useToastsAbove } from '@/ui/toasts';
import { TicketCard } from './cards';
import { FaceStack, RingFace } from './faces';
import { FOREST, TRIP_WASH } from './looks';
import { TripHero } from './photo';
import type { TicketPerson, TripTicket } from './ticket';
import { spentBefore, youAndThem } from './ticket-words';

/**
 * Each `icon` is path data for `Glyph24`. The titles serve as keys, so no two may be alike.
 */
const TIPS = [
  {
    title: 'Add what you pay',
    body: 'Snap the receipt, or just type the amount.',
    icon: 'M6 2h12v20l-3-2-3 2-3-2-3 2z M9 7h6 M9 11h6 M9 15h4',
  },
  {
    title: 'Pick who it was for',
    body: 'Only who went pays.',
    icon: 'M9 11a3.5 3.5 0 1 0 0-7 3.5 3.5 0 0 0 0 7z M2.5 20c1-3.5 3.5-5.5 6.5-5.5s5.5 2 6.5 5.5 M16 11l2 2 4-4',
  },
  {
    title: 'Settle when it ends',
    body: 'Hovi works out the fewest payments.',
    icon: 'M4 7h13l-3-3 M20 17H7l3 3',
  },
];

/**
 * Milliseconds after mounting. The face starts at 250, and the stamp follows by `duration.base`
 * and the drop's own delay, so a change of `FACE_MS` moves both.
 */
const FACE_MS = 250;
const STAMP_MS = FACE_MS + duration.base + STAMP_DROP.delay;

type TripYoureInProps = {
  /**
   * Has the others in it but not the new member, which is why `me` comes separately and is put in
   * front as the `lead` of the face stack.
   */
  ticket: TripTicket;
  /** The new member. */
  me: TicketPerson;
  /**
   * The caller changes the route and sets `opening`, which puts the button in its loading state.
   */
  onOpen: () => void;
  /** The trip is being opened. */
  opening?: boolean;
};

/** Welcomes somebody who has just joined a trip. */
export function TripYoureIn({ ticket, me, onOpen, opening = false }: TripYoureInProps) {
  // The card starts at 112, or 52 below the inset where that is lower down: an inset of 47 makes
  // 99 and so gives 112, one of 62 gives 114. The bar with the button takes the bottom inset and
  // lies outside the scroll view, so it stays in sight while the tips scroll.
  const { top, bottom } = useSafeAreaInsets();
  const toastsAbove = useToastsAbove();
  const { face, stamp } = useArrival();
  return (
    <StepView style={{ flex: 1, backgroundColor: WHITE }}>
      <StatusBar style="light" />
      <ScrollView
        alwaysBounceVertical={false}
        showsVerticalScrollIndicator={false}
        contentContainerStyle={{ flexGrow: 1 }}
      >
        <TripHero height={356} shade={0.3}>
          <View style={[styles.card, { top: Math.max(112, top + 52) }]}>
            <TicketCard
              ticket={ticket}
              line={youAndThem(ticket)}
              faces={
                <FaceStack
                  ticket={ticket}
                  size={32}
                  lead={
                    <Animated.View style={face}>
                      <RingFace person={me} size={32} ring={MARIGOLD} />
                    </Animated.View>
                  }
                />
              }
            >
              <Animated.View accessible aria-label="You’re in" style={[styles.stamp, stamp]}>
                <View style={styles.disc}>
                  <Glyph24 d="M5 12l5 5 9-10" size={12} color={MARIGOLD} stroke={3.4} />
                </View>
                <T size={14} line={18} weight="700">
                  You’re in
                </T>
              </Animated.View>
            </TicketCard>
          </View>
        </TripHero>
        <View style={{ marginTop: 28, marginHorizontal: 24 }}>
          <T size={30} line={34} weight="700" track={-1.2} grows accessibilityRole="header">
            You’re on the trip.
          </T>
          <T size={15} line={22} color={MUTED} grows>
            Here’s all there is to it.
          </T>
          <View style={{ gap: 16, marginTop: 24 }}>
            {TIPS.map(({ title, body, icon }) => (
              <View key={title} style={{ flexDirection: 'row', alignItems: 'center', gap: 12 }}>
                <View style={styles.tile}>
                  <Glyph24 d={icon} size={20} color={FOREST} stroke={1.9} />
                </View>
                <View style={{ flex: 1 }}>
                  <T size={15} line={20} weight="600" grows>
                    {title}
                  </T>
                  <T size={13} line={18} color={MUTED} grows>
                    {body}
                  </T>
                </View>
              </View>
            ))}
          </View>
        </View>
        <View style={{ flex: 1, minHeight: 16 }} />
        <T size={13} line={18} color={MUTED} grows style={{ marginHorizontal: 24, textAlign: 'center' }}>
          {spentBefore(ticket)}
        </T>
      </ScrollView>
      <View
        onLayout={toastsAbove}
        style={{ marginHorizontal: 20, paddingTop: 12, paddingBottom: Math.max(bottom, 20) + 14 }}
      >
        <Cta label="Open the trip" loading={opening} onPress={onOpen} />
      </View>
    </StepView>
  );
}

/** The new face comes to the others, and a stamp lands on the ticket. */
function useArrival() {
  // Kept from the first render, so that the start values and the effect agree even if the setting
  // changes while the page is open. When it is true, face and stamp start in their final state and
  // nothing is animated.
  const [still] = useState(reduceMotion);
  const face = useSharedValue(still ? 1 : 0);
  const stamp = useSharedValue(still ? 1 : 0);
  const scale = useSharedValue<number>(still ? 1 : STAMP_DROP.fromScale);
  useEffect(() => {
    // The haptic has a timer of its own and is not tied to the end of the animation. It is set for
    // `landMs` into the drop, so the stamp's delay should be changed through `STAMP_MS`, or the
    // two drift apart. With reduced motion there is no drop to wait for, and it comes after 250.
    const thud = setTimeout(hapticSlideCommit, still ? FACE_MS : STAMP_MS + STAMP_DROP.landMs);
    if (!still) {
      const { dropMs, easing } = STAMP_DROP;
      face.value = withDelay(FACE_MS, withTiming(1, motion.timing()));
      // Opacity and scale start together but run for their own times: 90 for the one, `dropMs` for
      // the other.
      stamp.value = withDelay(STAMP_MS, withTiming(1, { duration: 90 }));
      scale.value = withDelay(STAMP_MS, withTiming(1, { duration: dropMs, easing }));
    }
    // Whoever leaves before the stamp lands must not feel the thud on the next page.
    return () => clearTimeout(thud);
  }, [still, face, stamp, scale]);
  // The face grows as it appears: at a value of 0 it has 0.8 of its size, at 0.5 it has 0.9, and
  // at 1 all of it. The tilt of the stamp is fixed; it is repeated here because `transform` is set
  // as a whole.
  return {
    face: useAnimatedStyle(() => ({
      opacity: face.value,
      transform: [{ scale: 0.8 + 0.2 * face.value }],
    })),
    stamp: useAnimatedStyle(() => ({
      opacity: stamp.value,
      transform: [{ rotate: '-6deg' }, { scale: scale.value }],
    })),
  };
}

/**
 * The negative offsets let the stamp hang over the upper right corner of the ticket, by 16 and 10.
 * The radii of stamp and disc are half their heights, 17 of 34 and 10 of 20, so a new height needs
 * a new radius to keep them round.
 */
const styles = StyleSheet.create({
  card: { position: 'absolute', left: 36, right: 36 },
  stamp: {
    position: 'absolute',
    top: -16,
    right: -10,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    height: 34,
    paddingLeft: 7,
    paddingRight: 14,
    borderRadius: 17,
    backgroundColor: MARIGOLD,
  },
  disc: {
    width: 20,
    height: 20,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 10,
    backgroundColor: INK,
  },
  tile: {
    width: 40,
    height: 40,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: 12,
    backgroundColor: TRIP_WASH,
  },
});
