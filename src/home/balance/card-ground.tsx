import { LinearGradient } from 'expo-linear-gradient';
import { type ReactNode, useEffect, useState } from 'react';
import { Image, type ImageRequireSource, StyleSheet, View } from 'react-native';
import Animated, {
  interpolateColor,
  runOnUI,
  useAnimatedStyle,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';
import { bandInkOf } from '@/shell/tabs/band-rules';
import { colors, duration, PAGE_PAD, radius, space } from '@/ui';
import { glide } from '@/ui/base/glide';
import { motion } from '@/ui/base/motion';
import { alpha } from '@/ui/base/palette';
import type { BalanceView } from './balance-views';
import { CardInk } from './card-ink';

type Kind = BalanceView['kind'];
type Look = { color: string; photo: ImageRequireSource; scrim: readonly [offset: number, opacity: number][] };

const DARK_SCRIM = [
  [0, 0.25],
  [0.55, 0],
] as const satisfies Look['scrim'];

const CARD_PHOTOS: Record<Kind, Look> = {
  overall: {
    color: colors.navy,
    photo: require('../../../assets/home/balance-overall.jpg'),
    scrim: DARK_SCRIM,
  },
  house: {
    color: colors.balanceHouse,
    photo: require('../../../assets/home/balance-house.jpg'),
    scrim: DARK_SCRIM,
  },
  friends: {
    color: colors.balanceFriends,
    photo: require('../../../assets/home/balance-friends.jpg'),
    scrim: [
      [0, 0.12],
      [0.6, 0.05],
      [0.8, 0],
    ],
  },
  trip: {
    color: colors.tripDeep,
    photo: require('../../../assets/home/balance-trip.jpg'),
    scrim: DARK_SCRIM,
  },
};

/** 0 where the ink is light, 1 where it is dark. */
export const inkOn = (kind: Kind): number => bandInkOf(CARD_PHOTOS[kind].color);

/** From bottom to top. */
const PHOTO_KINDS = ['overall', 'house', 'friends', 'trip'] as const satisfies readonly Kind[];
const PHOTO_ASPECT = 179 / 95;

/** Blending belongs to what changes, not to decoration, so it also runs with reduced motion. */
const BLEND = motion.fade(duration.slow);

type CardGroundProps = { kind: Kind; pressed?: boolean; children: ReactNode };

/** A card in the colour, photo and ink of a kind of balance, which blend into those of the next one. */
export function CardGround({ kind, pressed = false, children }: CardGroundProps) {
  const blend = useBlend(kind);
  const [size, setSize] = useState<Size | null>(null);
  const { from, to, progress } = blend;
  const fill = useAnimatedStyle(() => ({
    backgroundColor: interpolateColor(progress.value, [0, 1], [from.value, to.value]),
  }));
  return (
    <CardInk value={blend.ink}>
      <Animated.View layout={glide} style={[styles.card, pressed && { opacity: 0.92 }, fill]}>
        <View
          aria-hidden
          onLayout={({ nativeEvent: { layout } }) =>
            setSize((known) =>
              known?.width === Math.round(layout.width) && known.height === Math.round(layout.height)
                ? known
                : { width: Math.round(layout.width), height: Math.round(layout.height) },
            )
          }
          style={[StyleSheet.absoluteFill, { pointerEvents: 'none' }]}
        >
          {PHOTO_KINDS.map((layer, index) => (
            <PhotoLayer key={layer} kind={layer} index={index} size={size} blend={blend} />
          ))}
        </View>
        {children}
      </Animated.View>
    </CardInk>
  );
}

type Size = { width: number; height: number };
type Blend = ReturnType<typeof useBlend>;
type PhotoLayerProps = { kind: Kind; index: number; size: Size | null; blend: Blend };

/** All photos stay drawn; each shows as much as its weight among those up to it. */
function PhotoLayer({ kind, index, size, blend: { photoFrom, photoTo, progress } }: PhotoLayerProps) {
  const { color, photo, scrim } = CARD_PHOTOS[kind];
  const presence = useAnimatedStyle(() => {
    let below = 0;
    for (let layer = 0; layer < index; layer += 1) {
      below += photoWeight(photoFrom.value, photoTo.value, progress.value, layer);
    }
    const own = photoWeight(photoFrom.value, photoTo.value, progress.value, index);
    return { opacity: own > 0 ? own / (below + own) : 0 };
  });
  if (!size) return null;
  const width = Math.max(size.width, size.height * PHOTO_ASPECT);
  const height = width / PHOTO_ASPECT;
  return (
    <Animated.View style={[StyleSheet.absoluteFill, presence]}>
      <Image
        source={photo}
        fadeDuration={0}
        style={{ position: 'absolute', right: 0, top: (size.height - height) / 2, width, height }}
      />
      <LinearGradient
        colors={scrim.map(([, opacity]) => alpha(color, opacity)) as [string, string]}
        locations={scrim.map(([offset]) => offset) as [number, number]}
        start={{ x: 0, y: 0 }}
        end={{ x: 1, y: 0 }}
        style={StyleSheet.absoluteFill}
      />
    </Animated.View>
  );
}

function photoWeight(from: readonly number[], photoTo: number, progress: number, layer: number): number {
  'worklet';
  return from[layer]! * (1 - progress) + (layer === photoTo ? progress : 0);
}

/** Goes from what shows at this moment to the new kind, also in the middle of an earlier blend. */
function useBlend(kind: Kind) {
  const { color } = CARD_PHOTOS[kind];
  const layer = PHOTO_KINDS.indexOf(kind);
  const darkInk = inkOn(kind);
  const from = useSharedValue(color);
  const to = useSharedValue(color);
  const progress = useSharedValue(1);
  const photoFrom = useSharedValue<number[]>(PHOTO_KINDS.map((each) => (each === kind ? 1 : 0)));
  const photoTo = useSharedValue(layer);
  const ink = useSharedValue<number>(darkInk);

  useEffect(() => {
    runOnUI(() => {
      'worklet';
      if (to.value === color && photoTo.value === layer) return;
      ink.value = withTiming(darkInk, BLEND);
      from.value = interpolateColor(progress.value, [0, 1], [from.value, to.value]);
      photoFrom.value = photoFrom.value.map((_, index) =>
        photoWeight(photoFrom.value, photoTo.value, progress.value, index),
      );
      to.value = color;
      photoTo.value = layer;
      progress.value = 0;
      progress.value = withTiming(1, BLEND);
    })();
  }, [color, layer, darkInk, from, to, progress, photoFrom, photoTo, ink]);

  return { from, to, progress, photoFrom, photoTo, ink };
}

const styles = StyleSheet.create({
  card: {
    overflow: 'hidden',
    borderRadius: radius.lg,
    paddingVertical: space[6],
    paddingHorizontal: PAGE_PAD,
  },
});
