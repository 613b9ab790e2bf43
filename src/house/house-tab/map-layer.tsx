import type { SharedValue } from 'react-native-reanimated';
import type { GroupRecord } from '@/core/records';
import { TOP_ZONE_HEIGHT } from '@/shell/tabs/section-page';
import { colors } from '@/ui';
import { HouseMap } from '../map/house-map';
import { MapBehind } from '../map/map-behind';
import { houseCoordinates, SAMPLE_HOME_COORDS } from '../map/static-map';

/** The scroll distance over which the page's head fades and its map is veiled. */
export const MAP_REVEAL = TOP_ZONE_HEIGHT;

/** The streets behind the page. */
export const MapLayer = ({ house, scrollY }: { house: GroupRecord; scrollY: SharedValue<number> }) => (
  <MapBehind routeName="house" scrollY={scrollY} reveal={MAP_REVEAL}>
    {(size) => (
      <HouseMap
        {...size}
        {...(houseCoordinates(house) ?? SAMPLE_HOME_COORDS)}
        ground={colors.sectionBand.house}
        focusY={MAP_REVEAL / 2}
        showMarker={false}
      />
    )}
  </MapBehind>
);
