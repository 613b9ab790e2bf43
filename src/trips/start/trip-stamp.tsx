/*
 * Draws a trip as a postage stamp and plays the moment when its postmark comes down. Everything on
 * it comes from props; changed content cross-fades because Swap remounts its children under a new
 * id. Setting stamping starts the postmark's animation together with two timers, one for the
 * haptic and one that calls onStamped. The end is therefore announced by the clock and not by the
 * animation, so the durations and the timer constants have to be kept in step.
 */
import { type ReactNode, useEffect, useMemo, useRef, useState } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import Animated, {
  Easing,
  FadeIn,
  FadeOut,
  LayoutAnimationConfig,
  useAnimatedStyle,
  useSharedValue,
  withDelay,
  withTiming,
} from 'react-native-reanimated';
import Svg, { Circle, Rect } from 'react-native-svg';
import { hapticSlideCommit } from '@/platform/haptics';
import { Avatar, BrandMark, colors, duration, Row, radius, Text } from '@/ui';
import { reduceMotion } from '@/ui/base/motion';
import { alpha } from '@/ui/base/palette';
import type { TextVariant } from '@/ui/base/tokens';
import type { TripCoverKey } from '@/ui/icons/cover-art';
import { TripCover } from '@/ui/icons/trip-cover';

/**
 * Width and height are both multiples of PITCH (21 × 14 and 12 × 14), so a hole lands exactly on
 * each corner at the default size.
 */
export const STAMP_WIDTH = 294;
export const STAMP_HEIGHT = 168;

const PITCH = 14;
/**
 * A radius: at a pitch of 14, holes 8 across leave 6 of paper between them.
 */
const HOLE = 4;
/**
 * Larger than HOLE, so the frame's border stays 3 clear of the perforation.
 */
const INSET = 7;
const FACE = 26;
const FACES = 5;
const POSTMARK = 70;
const POSTMARK_TILT = '14deg';
const PLACEHOLDER = alpha(colors.onInk, 0.45);

/** Counted from when the stamping begins. */
const LANDS_MS = 310;
/**
 * The movement ends at 150 + 260 = 410 ms, so the finished postmark rests for 240 ms before
 * onStamped is called.
 */
const DONE_MS = 650;

export type StampPerson = { id: string; name: string; username?: string | null; avatarUrl: string | null };

type TripStampProps = {
  width?: number;
  cover: TripCoverKey;
  name: string | null;
  place: string | null;
  dates: string | null;
  /** Who goes, the organiser first. */
  faces: readonly StampPerson[];
  /** How many go, in words. */
  going: string;
  postmark: { day: string; year: string };
  /** Lets the postmark come down, once. */
  stamping?: boolean;
  /**
   * Called when DONE_MS has passed, unless stamping is switched off or the stamp unmounts first.
   */
  onStamped?: () => void;
};

/** A trip in the making, as a postage stamp. */
export function TripStamp({
  width = STAMP_WIDTH,
  cover,
  name,
  place,
  dates,
  faces,
  going,
  postmark,
  stamping = false,
  onStamped,
}: TripStampProps) {
  // Faces beyond the fifth are dropped from the picture; the going text is passed separately and
  // is not affected by the cut.
  const shown = faces.slice(0, FACES);
  // The stamp is read out as a single image, so its parts are joined into one sentence and empty
  // ones fall out. A trip named "Coast" without place or dates, with going "Just you", gives
  // "Coast, Just you".
  const spoken = [name || 'New trip', place, dates, going].filter(Boolean).join(', ');
  return (
    <View
      accessible
      role="img"
      aria-label={`Trip stamp: ${spoken}`}
      style={{ width, height: STAMP_HEIGHT, transform: [{ rotate: '-2.5deg' }] }}
    >
      <Holes width={width} />
      <View style={styles.frame}>
        <Row style={{ height: 18, gap: 6 }}>
          <BrandMark size={18} onDark />
          <Text variant="micro" color={colors.onInkMuted} allowFontScaling={false}>
            Trip
          </Text>
        </Row>
        <Row style={{ gap: 10, marginTop: 8 }}>
          <View style={styles.tile}>
            <Swap id={cover}>
              <TripCover cover={cover} size={20} color={colors.onInk} />
            </Swap>
          </View>
          <View style={{ flex: 1, minWidth: 0 }}>
            <Line
              id={`n:${name ?? ''}`}
              text={name}
              placeholder="Your trip"
              variant="title3"
              ink={colors.onInk}
            />
            <Line id={`p:${place ?? ''}`} text={place} placeholder="Where" />
            <Line id={`d:${dates ?? ''}`} text={dates} placeholder="When" />
          </View>
        </Row>
        <Swap id={`f:${shown.map(({ id }) => id).join()}`} style={styles.going}>
          <Row style={{ gap: 8 }}>
            <Row>
              {shown.map((person, index) => (
                <View key={person.id} style={{ marginLeft: index && -8 }}>
                  <Avatar
                    id={person.id}
                    name={person.name}
                    imageUrl={person.avatarUrl}
                    size={FACE}
                    ringColor={colors.tripDeep}
                  />
                </View>
              ))}
            </Row>
            <Text
              variant="caption"
              color={colors.onInkMuted}
              numberOfLines={1}
              allowFontScaling={false}
              style={{ flexShrink: 1 }}
            >
              {going}
            </Text>
          </Row>
        </Swap>
      </View>
      <Postmark {...postmark} stamping={stamping} onStamped={onStamped} />
    </View>
  );
}

/** The paper, with its perforated edge. */
function Holes({ width }: { width: number }) {
  // The top and bottom rows include the corners and the sides leave them out, so no hole is drawn
  // twice and the x,y keys stay unique. At 294 × 168 that makes 22 holes along each row and 11
  // down each side, 66 in all.
  const holes = useMemo(() => {
    const across = Array.from({ length: Math.floor(width / PITCH) + 1 }, (_, index) => index * PITCH);
    const down = Array.from(
      { length: Math.ceil(STAMP_HEIGHT / PITCH) - 1 },
      (_, index) => (index + 1) * PITCH,
    );
    return [
      ...across.flatMap((x) => [
        { x, y: 0 },
        { x, y: STAMP_HEIGHT },
      ]),
      ...down.flatMap((y) => [
        { x: 0, y },
        { x: width, y },
      ]),
    ];
  }, [width]);
  // The holes are not cut out: they are circles in the page colour, so the effect holds on a
  // colors.bg background. On another background their fill has to change too.
  return (
    <Svg width={width} height={STAMP_HEIGHT} style={[StyleSheet.absoluteFill, { pointerEvents: 'none' }]}>
      <Rect width={width} height={STAMP_HEIGHT} fill={colors.tripDeep} />
      {holes.map(({ x, y }) => (
        <Circle key={`${x},${y}`} cx={x} cy={y} r={HOLE} fill={colors.bg} />
      ))}
    </Svg>
  );
}

type LineProps = {
  id: string;
  text: string | null;
  placeholder: string;
  variant?: TextVariant;
  ink?: string;
};

/**
 * An empty text is treated like null: both show the placeholder in its fainter ink.
 */
const Line = ({ id, text, placeholder, variant = 'caption', ink = colors.onInkMuted }: LineProps) => (
  <Swap id={id}>
    <Text variant={variant} color={text ? ink : PLACEHOLDER} numberOfLines={1} allowFontScaling={false}>
      {text || placeholder}
    </Text>
  </Swap>
);

/**
 * The id must change whenever the content should fade. Content that changes under the same id is
 * simply redrawn in place.
 */
type SwapProps = { id: string; children: ReactNode; style?: StyleProp<ViewStyle> };

/** Fades from one content to the next when the id changes. */
function Swap({ id, children, style }: SwapProps) {
  // Read once on mount, so the setting stays the same for the life of this Swap.
  const [still] = useState(reduceMotion);
  // A new key makes React replace the Animated.View, so the old content fades out while the new
  // fades in. skipEntering suppresses the fade for what is there on the first render.
  return (
    <View style={style}>
      <LayoutAnimationConfig skipEntering>
        <Animated.View
          key={id}
          entering={still ? undefined : FadeIn.duration(duration.fast)}
          exiting={still ? undefined : FadeOut.duration(duration.fast)}
        >
          {children}
        </Animated.View>
      </LayoutAnimationConfig>
    </View>
  );
}

type PostmarkProps = TripStampProps['postmark'] & Pick<TripStampProps, 'stamping' | 'onStamped'>;

/**
 * At rest the postmark is fully visible, so a stamp that is not being stamped shows it from the
 * start. Stamping first hides it and then brings it down.
 */
function Postmark({ day, year, stamping, onStamped }: PostmarkProps) {
  const scale = useSharedValue(1);
  const opacity = useSharedValue(1);
  // Holds the newest callback so that the timer effect need not depend on it. As a dependency, a
  // callback recreated on each render would restart the animation and both timers.
  const latest = useRef(onStamped);
  useEffect(() => {
    latest.current = onStamped;
  });
  useEffect(() => {
    if (!stamping) return;
    // These plain assignments set where the timings start from: 2.2 times the size and invisible
    // for the first 150 ms.
    scale.value = 2.2;
    opacity.value = 0;
    opacity.value = withDelay(150, withTiming(1, { duration: 90 }));
    // The back easing overshoots: the scale passes 1 after about a third of the 260 ms, dips to
    // roughly 0.84 and settles at 1. The haptic at 310 ms falls close to that lowest point.
    scale.value = withDelay(150, withTiming(1, { duration: 260, easing: Easing.out(Easing.back(2)) }));
    const lands = setTimeout(hapticSlideCommit, LANDS_MS);
    const done = setTimeout(() => latest.current?.(), DONE_MS);
    // Without this, the haptic and onStamped would still fire after the stamp has left the screen.
    return () => {
      clearTimeout(lands);
      clearTimeout(done);
    };
  }, [stamping, scale, opacity]);
  // The tilt has to stand beside the scale, since a transform in one style replaces a transform
  // from another instead of adding to it.
  const look = useAnimatedStyle(() => ({
    opacity: opacity.value,
    transform: [{ rotate: POSTMARK_TILT }, { scale: scale.value }],
  }));
  return (
    <Animated.View style={[styles.postmark, look]}>
      <View style={styles.innerRing} />
      <Swap id={`${day} ${year}`} style={{ alignItems: 'center' }}>
        {[day, year].map((text) => (
          <Text
            key={text}
            variant="micro"
            color={colors.accent}
            allowFontScaling={false}
            style={{ textAlign: 'center' }}
          >
            {text}
          </Text>
        ))}
      </Swap>
    </Animated.View>
  );
}

/**
 * The postmark has negative offsets and hangs over the top right corner, so a parent that clips
 * its overflow would cut it off.
 */
const styles = StyleSheet.create({
  frame: {
    position: 'absolute',
    inset: INSET,
    paddingVertical: 12,
    paddingHorizontal: 14,
    borderWidth: 1,
    borderRadius: 3,
    borderColor: alpha(colors.onInk, 0.22),
  },
  tile: {
    width: 40,
    height: 40,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: radius.sm,
    backgroundColor: alpha(colors.onInk, 0.12),
  },
  going: { position: 'absolute', left: 14, right: 14, bottom: 12 },
  postmark: {
    position: 'absolute',
    top: -18,
    right: -14,
    width: POSTMARK,
    height: POSTMARK,
    alignItems: 'center',
    justifyContent: 'center',
    borderRadius: POSTMARK / 2,
    borderWidth: 2,
    borderColor: alpha(colors.accent, 0.9),
  },
  innerRing: {
    position: 'absolute',
    inset: 4,
    borderRadius: POSTMARK / 2,
    borderWidth: 1,
    borderColor: alpha(colors.accent, 0.6),
  },
});
