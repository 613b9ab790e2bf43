import { useState } from 'react';
import { StyleSheet } from 'react-native';
import Animated, { type SharedValue, useAnimatedStyle } from 'react-native-reanimated';
import type { GroupRecord } from '@/core/records';
import { TOP_ZONE_HEIGHT, useMapVeil } from '@/shell/tabs/section-page';
import { colors } from '@/ui';
import { HouseMap } from '../map/house-map';
import { SAMPLE_HOME_COORDS } from '../map/static-map';

/** The scroll distance over which the page's head fades and its map is veiled. */
export const MAP_REVEAL = TOP_ZONE_HEIGHT;
/** How much of the scroll the map and the head follow. */
export const PARALLAX = 0.2;
const MAP_HEIGHT = 520;

export function houseCoordinates({ lat, lng }: Pick<GroupRecord, 'lat' | 'lng'>) {
  return lat === null || lng === null ? null : { lat, lng };
}

/** The streets behind the page. */
export function MapLayer({ house, scrollY }: { house: GroupRecord; scrollY: SharedValue<number> }) {
  const [width, setWidth] = useState(0);
  const veil = useMapVeil('house', scrollY, MAP_REVEAL);
  const drift = useAnimatedStyle(() => ({ transform: [{ translateY: -scrollY.value * PARALLAX }] }));
  return (
    <Animated.View
      onLayout={({ nativeEvent: { layout } }) =>
        setWidth((known) => (Math.abs(layout.width - known) > 1 ? layout.width : known))
      }
      style={[
        { position: 'absolute', top: 0, left: 0, right: 0, height: MAP_HEIGHT, pointerEvents: 'none' },
        drift,
      ]}
    >
      {width > 0 && (
        <HouseMap
          {...(houseCoordinates(house) ?? SAMPLE_HOME_COORDS)}
          width={width}
          height={MAP_HEIGHT}
          ground={colors.sectionBand.house}
          focusY={MAP_REVEAL / 2}
          showMarker={false}
        />
      )}
      <Animated.View style={[StyleSheet.absoluteFill, veil]} />
    </Animated.View>
  );
}
