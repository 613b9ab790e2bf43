import { useState } from 'react';
import { StyleSheet } from 'react-native';
import Animated, { type SharedValue, useAnimatedStyle } from 'react-native-reanimated';
import type { GroupRecord } from '@/core/records';
import { HouseMap, RegionMap, SAMPLE_HOME_COORDS } from '@/house';
import { TOP_ZONE_HEIGHT, useMapVeil } from '@/shell/tabs/section-page';
import { colors } from '@/ui';

const HEIGHT = 520;
/** How much of the scroll the map follows. */
const PARALLAX = 0.2;
/** Lifts the pin of a sample home over the button that asks for the real one. */
const SAMPLE_PIN_LIFT = -80;

export const hasPlace = ({ lat, lng }: Pick<GroupRecord, 'lat' | 'lng'>) => lat !== null && lng !== null;

/** Behind the page: the streets around the home, or the whole country for those without one. */
export function HomeMap({ house, scrollY }: { house: GroupRecord | null; scrollY: SharedValue<number> }) {
  const [width, setWidth] = useState(0);
  const veil = useMapVeil('index', scrollY, TOP_ZONE_HEIGHT);
  const drift = useAnimatedStyle(() => ({ transform: [{ translateY: -scrollY.value * PARALLAX }] }));
  return (
    <Animated.View
      onLayout={({ nativeEvent: { layout } }) =>
        setWidth((known) => (Math.abs(layout.width - known) > 1 ? layout.width : known))
      }
      style={[styles.layer, drift]}
    >
      {width > 0 && <MapPicture house={house} width={width} />}
      <Animated.View style={[StyleSheet.absoluteFill, veil]} />
    </Animated.View>
  );
}

function MapPicture({ house, width }: { house: GroupRecord | null; width: number }) {
  const view = { width, height: HEIGHT, ground: colors.sectionBand.index };
  if (!house) return <RegionMap {...view} focusY={TOP_ZONE_HEIGHT * 0.65} />;
  const known = hasPlace(house);
  return (
    <HouseMap
      {...view}
      lat={house.lat ?? SAMPLE_HOME_COORDS.lat}
      lng={house.lng ?? SAMPLE_HOME_COORDS.lng}
      locality={(known && house.addr_suburb) || undefined}
      markerOffsetY={known ? 0 : SAMPLE_PIN_LIFT}
      focusY={TOP_ZONE_HEIGHT / 2}
    />
  );
}

const styles = StyleSheet.create({
  layer: { position: 'absolute', top: 0, left: 0, right: 0, height: HEIGHT, pointerEvents: 'none' },
});
