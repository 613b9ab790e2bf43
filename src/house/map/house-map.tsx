/*
 * Draws a still map picture in the page's colours, either around a home or of the whole country.
 * Both public components hand their place and options to MapPicture, which builds the picture's
 * address, stacks the layers and puts the children on top. A cover in the ground colour hides the
 * picture until it has loaded or failed. The place is shown at focusY by moving the centre of the
 * requested picture, so whatever is laid over the map has to reckon with the same focusY.
 */
import { type ReactNode, useMemo } from 'react';
import { Image, StyleSheet, View } from 'react-native';
import Animated from 'react-native-reanimated';
import { bandInkOf } from '@/shell/tabs/band-rules';
import { colors, Text } from '@/ui';
import { HoviIcon } from '@/ui/icons/hovi-icon';
import { mapsKeyHeaders } from '../places/maps-key';
import { MapFades } from './map-fades';
import type { Coordinates } from './mercator';
import { focusedCentre, googleStaticMapUrl, type MapOptions } from './static-map';
import { useMapReveal } from './use-map-reveal';

const COUNTRY_CENTRE: Coordinates = { lat: -25, lng: 134 };
/**
 * Zoom 2 replaces the default of 13, and the extra rule comes after the common ones to hide the
 * roads. This style has a version of its own, which must be raised when extraStyles changes.
 */
const COUNTRY_MAP: MapOptions = { zoom: 2, styleVersion: 1, extraStyles: ['feature:road|visibility:off'] };
/**
 * Kept outside the component because options is a dependency of the memo in MapPicture; a fresh
 * object on each render would rebuild the source each time.
 */
const HOUSE_MAP: MapOptions = {};
const PIN_WIDTH = 28;

type MapProps = {
  width: number;
  height: number;
  /** The page's colour, which the land takes. */
  ground?: string;
  /** The height of the view at which the place in question stands; the middle without a word. */
  focusY?: number;
};

type HouseMapProps = MapProps &
  Coordinates & {
    /** A caption above the home. */
    locality?: string;
    showMarker?: boolean;
    /** Moves the pin, not the map. */
    markerOffsetY?: number;
  };

/** The streets around a home, as a quiet ground for what stands on them. */
export function HouseMap({
  lat,
  lng,
  locality,
  showMarker = true,
  markerOffsetY = 0,
  ...view
}: HouseMapProps) {
  // These defaults must match those of MapPicture, which receives the view without them. If they
  // differed, pin and caption would miss the place. At 400 by 260 the focus is 130, so the pin's
  // box starts at 186 from the left and 112 from the top.
  const { width, height, ground = colors.bg, focusY = height / 2 } = view;
  const muted = bandInkOf(ground) === 0 ? colors.onInkMuted : colors.textFaint;
  return (
    <MapPicture {...view} lat={lat} lng={lng} options={HOUSE_MAP} sides>
      {locality && (
        <Text
          variant="micro"
          color={muted}
          numberOfLines={2}
          style={{ position: 'absolute', left: 0, right: 0, top: focusY - 76, textAlign: 'center' }}
        >
          {locality}
        </Text>
      )}
      {showMarker && (
        <View
          style={{
            position: 'absolute',
            left: width / 2 - PIN_WIDTH / 2,
            top: focusY - 18 + markerOffsetY,
            width: PIN_WIDTH,
            alignItems: 'center',
          }}
        >
          <HoviIcon name="home-map-pin" size={30} color={colors.accent} active />
        </View>
      )}
    </MapPicture>
  );
}

/** The whole country, for those who have no house. */
export function RegionMap(view: MapProps) {
  return <MapPicture {...view} {...COUNTRY_CENTRE} options={COUNTRY_MAP} />;
}

type MapPictureProps = MapProps &
  Coordinates & { options: MapOptions; sides?: boolean; children?: ReactNode };

/**
 * The order of the layers matters: picture, cover, fades, children. The children come last, so a
 * pin is visible even while the cover still hides the picture. Touches pass through the whole
 * stack.
 */
function MapPicture({
  lat,
  lng,
  width,
  height,
  ground = colors.bg,
  focusY = height / 2,
  options,
  sides = false,
  children,
}: MapPictureProps) {
  const source = useMemo(() => {
    const dark = bandInkOf(ground) === 0;
    // For a view of 400 by 520 with focusY 160, the picture is enlarged by 0.8125 to cover it, so
    // the centre moves 100 / 0.8125, about 123 map pixels, south of the place. A missing zoom
    // falls back to 13 here and in the address alike.
    const centre = focusedCentre({ lat, lng }, { width, height, focusY }, options.zoom);
    const uri = googleStaticMapUrl(
      { ...centre, width, height, ground, ink: dark ? colors.onInk : colors.text, dark },
      options,
    );
    // Without a key there is no address; then neither picture nor fades are drawn and the plain
    // ground remains.
    return uri ? { uri, headers: mapsKeyHeaders() } : null;
  }, [lat, lng, width, height, ground, focusY, options]);
  // An error settles the cover just as a load does, or it would go on pulsing over a picture that
  // never comes.
  const { coverStyle, onSettled } = useMapReveal(source !== null);

  return (
    <View
      aria-hidden
      style={{ width, height, backgroundColor: ground, overflow: 'hidden', pointerEvents: 'none' }}
    >
      {source && (
        <Image
          source={source}
          resizeMode="cover"
          onLoad={onSettled}
          onError={onSettled}
          style={StyleSheet.absoluteFill}
        />
      )}
      <Animated.View style={[StyleSheet.absoluteFill, { backgroundColor: ground }, coverStyle]} />
      {source && <MapFades width={width} height={height} colour={ground} sides={sides} />}
      {children}
    </View>
  );
}
