/*
 * Asks how many people live in the house, with a counter, a group of seats that follows it and a
 * button that starts the build. The count belongs to the parent: a press works out the next value
 * and passes it up, and the new prop then drives the number, the limits of the buttons and the
 * seats. The rolling number keeps the value it last showed, to know which way to move.
 */
import { type ReactNode, useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, {
  FadeIn,
  FadeOut,
  LayoutAnimationConfig,
  useAnimatedStyle,
  useSharedValue,
  withSpring,
  withTiming,
} from 'react-native-reanimated';
import { clampHeadcount, HEADCOUNT, seatNames } from '@/first-run/flow';
import { DashedSeat, Enter, GLYPH, Heading, MyPhoto, Sub, WASH } from '@/first-run/setup-chrome';
import { Cta, EDGE, Glyph24, GOLD_INK, INK, MUTED, T, useStill, WHITE } from '@/first-run/story-kit';
import { hapticSelect } from '@/platform/haptics';
import { MAX_FONT_SCALE_TIGHT } from '@/ui';
import { duration, reduceMotion, spring } from '@/ui/base/motion';
import { Press } from '@/ui/controls/press';
import { StepPage } from '../step-page';

/**
 * Shared by the user's photo and the dashed seats, so that both take the same room.
 */
const PHOTO = 52;

type HeadcountStepProps = {
  userId: string;
  name: string;
  photo: string | null;
  nickname: string;
  /** People in the house, the user included. */
  count: number;
  onCount: (count: number) => void;
  onBuild: () => void;
  building: boolean;
};

export function HeadcountStep({
  userId,
  name,
  photo,
  nickname,
  count,
  onCount,
  onBuild,
  building,
}: HeadcountStepProps) {
  const still = useStill();

  // Starts from the current prop. At a limit the clamp gives back the same number, and then there
  // is neither a haptic nor a call to the parent.
  function change(step: 1 | -1): void {
    const next = clampHeadcount(count + step);
    if (next === count) return;
    hapticSelect();
    onCount(next);
  }

  return (
    <StepPage foot={<Cta label="Build my Hovi" loading={building} onPress={onBuild} />}>
      <Enter>
        <Heading>{`How many of you live at ${nickname}?`}</Heading>
        <Sub>Including you.</Sub>
      </Enter>
      <Enter delay={120} style={styles.counter}>
        <RoundButton
          glyph={GLYPH.minus}
          label="One fewer"
          disabled={count <= HEADCOUNT.min}
          onPress={() => change(-1)}
        />
        <View accessible aria-label={`${count} people`} aria-live="polite" style={{ alignItems: 'center' }}>
          <RollingCount value={count} />
          <T size={15} line={20} color={MUTED} grows>
            people
          </T>
        </View>
        <RoundButton
          ink
          glyph={GLYPH.plus}
          label="One more"
          disabled={count >= HEADCOUNT.max}
          onPress={() => change(1)}
        />
      </Enter>
      <Enter delay={240} rise={8} style={styles.seats}>
        <SeatCell bold label="You">
          <MyPhoto id={userId} name={name || '?'} uri={photo} size={PHOTO} ring />
        </SeatCell>
        <LayoutAnimationConfig skipEntering>
          {seatNames(count).map((seat) => (
            <Animated.View
              key={seat}
              entering={still ? undefined : FadeIn.duration(duration.fast)}
              exiting={still ? undefined : FadeOut.duration(duration.instant)}
              style={styles.slot}
            >
              <SeatCell label={seat}>
                <DashedSeat size={PHOTO} />
              </SeatCell>
            </Animated.View>
          ))}
        </LayoutAnimationConfig>
      </Enter>
      <Enter delay={360} style={styles.tip}>
        <Glyph24 d={GLYPH.bulb} size={20} color={GOLD_INK} />
        <T size={14} line={20} grows style={{ flex: 1 }}>
          They don’t need the app yet. Each seat waits for its person and they claim it when they join.
        </T>
      </Enter>
    </StepPage>
  );
}

type SeatCellProps = { label: string; bold?: boolean; children: ReactNode };

/**
 * The user's cell sets its width of a fifth here. The other cells get theirs from the animated
 * wrapper around them; set on both, it would make a fifth of a fifth.
 */
const SeatCell = ({ label, bold = false, children }: SeatCellProps) => (
  <View style={[{ alignItems: 'center', gap: 6 }, bold && styles.slot]}>
    {children}
    <T
      size={13}
      line={17}
      weight={bold ? '600' : '400'}
      color={bold ? INK : MUTED}
      grows
      maxFontSizeMultiplier={MAX_FONT_SCALE_TIGHT}
      numberOfLines={1}
    >
      {label}
    </T>
  </View>
);

type RoundButtonProps = {
  glyph: string;
  label: string;
  ink?: boolean;
  disabled: boolean;
  onPress: () => void;
};

/**
 * Later styles win: `ink` replaces the white background of the round style, and a disabled button
 * keeps its colours and fades.
 */
const RoundButton = ({ glyph, label, ink = false, disabled, onPress }: RoundButtonProps) => (
  <Press
    label={label}
    reach={6}
    disabled={disabled}
    onPress={onPress}
    style={[styles.round, ink && { backgroundColor: INK }, disabled && { opacity: 0.35 }]}
    pressedStyle={{ transform: [{ scale: 0.98 }] }}
  >
    <Glyph24 d={glyph} size={24} color={ink ? WHITE : INK} stroke={2.2} />
  </Press>
);

/** A larger number rises into place, a smaller one drops. */
function RollingCount({ value }: { value: number }) {
  // The number on show and the way it came: 1 for a rise, -1 for a drop. The 0 at the start keeps
  // the number at rest when the step opens.
  const [shown, setShown] = useState({ value, direction: 0 });
  // Set during render, so React renders again with the new direction before anything reaches the
  // screen. The two values are equal by then, which ends the loop after one pass.
  if (shown.value !== value) setShown({ value, direction: Math.sign(value - shown.value) });
  const offset = useSharedValue(0);
  const opacity = useSharedValue(1);
  // `shown` is a new object for each change, so going from 3 to 4 and on to 5 plays twice, though
  // the direction is 1 both times.
  useEffect(() => {
    if (!shown.direction || reduceMotion()) return;
    // The starting point must be set before the spring, which runs from the current value. From 3
    // to 4 the number starts 18 below its place and rises; from 4 to 3 it starts 18 above and
    // drops.
    offset.value = shown.direction * 18;
    // Twice the root of stiffness times mass is critical damping, the least that settles without
    // swinging past the end. A stiffness of 100 and a mass of 1 would give 20.
    offset.value = withSpring(0, {
      ...spring,
      damping: 2 * Math.sqrt(spring.stiffness * spring.mass),
      overshootClamping: true,
    });
    // The number starts faint but not invisible, so it can still be read during a quick run of
    // presses.
    opacity.value = 0.25;
    opacity.value = withTiming(1, { duration: duration.fast });
  }, [shown, offset, opacity]);
  // Runs on the UI thread, so the movement needs no React render for each frame.
  const look = useAnimatedStyle(() => ({
    opacity: opacity.value,
    transform: [{ translateY: offset.value }],
  }));
  // The box is as high as one line of the number and clips it, so a number out of its place is cut
  // at the edge and not drawn over the word below.
  return (
    <View style={{ height: 104, overflow: 'hidden' }}>
      <Animated.View style={look}>
        <T size={104} line={104} weight="700" track={-5}>
          {value}
        </T>
      </Animated.View>
    </View>
  );
}

/**
 * A slot of 20% puts five cells in a row, the user's first, and a sixth wraps. The seats therefore
 * have a gap between rows but none between columns: it would push the fifth cell down.
 */
const styles = StyleSheet.create({
  counter: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    marginTop: 20,
    marginHorizontal: 8,
  },
  round: {
    width: 60,
    height: 60,
    borderRadius: 30,
    alignItems: 'center',
    justifyContent: 'center',
    borderWidth: 1,
    borderColor: EDGE,
    backgroundColor: WHITE,
  },
  seats: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    rowGap: 16,
    marginTop: 24,
    paddingVertical: 16,
    paddingHorizontal: 8,
    borderWidth: 1,
    borderColor: EDGE,
    borderRadius: 20,
    backgroundColor: WHITE,
  },
  slot: { width: '20%' },
  tip: {
    flexDirection: 'row',
    gap: 12,
    marginTop: 16,
    padding: 16,
    borderRadius: 16,
    backgroundColor: WASH,
  },
});
