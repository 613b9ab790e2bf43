/*
 * Fills a box with the trip photo, cropped off-centre, and builds the rounded header of the
 * invitation pages on it. `TripPhotoFill` first measures its parent and only then places the
 * picture, while the tint is there from the start. In `TripHero` the back button comes last, so it
 * lies above the children.
 */
import { type ReactNode, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { PhotoBack, TopShade } from '@/first-run/setup-chrome';
import { alpha, palette } from '@/ui/base/palette';
import { SpokenImage } from '@/ui/photos/spoken-image';
import { FOREST } from './looks';

const PHOTO = require('../../../assets/cards/trip.webp');
/**
 * Width over height of the photo, used to work out how wide it is at a given height.
 */
const RATIO = 179 / 95;
/** How much of what doesn't fit is cut off at the left. */
const CUT_LEFT = 0.7;

/** The trip photo over the whole of its parent, a little darkened. */
export function TripPhotoFill({ shade = 0.22 }: { shade?: number }) {
  const [box, setBox] = useState({ width: 0, height: 0 });
  // In a box of 400 by 300 the photo is about 565 wide, and `left` becomes about -116: 70% of the
  // 165 that don't fit. In a box wider than the photo's ratio, `left` is 0 and `cover` crops the
  // height instead.
  const width = Math.max(box.width, box.height * RATIO);
  return (
    <View
      onLayout={({ nativeEvent }) => setBox(nativeEvent.layout)}
      style={[StyleSheet.absoluteFill, { overflow: 'hidden', pointerEvents: 'none' }]}
    >
      {box.width > 0 && (
        <SpokenImage
          source={PHOTO}
          label="Rain on a window, palm leaves behind it"
          fadeDuration={0}
          resizeMode="cover"
          style={{
            position: 'absolute',
            top: 0,
            left: (box.width - width) * CUT_LEFT,
            width,
            height: box.height,
          }}
        />
      )}
      <View style={[StyleSheet.absoluteFill, { backgroundColor: alpha(palette.pine, shade) }]} />
    </View>
  );
}

type TripHeroProps = { height: number; shade?: number; onBack?: () => void; children?: ReactNode };

/** The photo at the top of an invitation's page. */
export const TripHero = ({ height, shade, onBack, children }: TripHeroProps) => (
  <View style={[styles.hero, { height }]}>
    <TripPhotoFill shade={shade} />
    <TopShade />
    {children}
    {onBack && <PhotoBack onPress={onBack} />}
  </View>
);

const styles = StyleSheet.create({
  hero: {
    overflow: 'hidden',
    borderBottomLeftRadius: 32,
    borderBottomRightRadius: 32,
    backgroundColor: FOREST,
  },
});
