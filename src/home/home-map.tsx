import type { SharedValue } from 'react-native-reanimated';
import type { GroupRecord } from '@/core/records';
import { HouseMap, houseCoordinates, lacksAddress, MapBehind, RegionMap, SAMPLE_HOME_COORDS } from '@/house';
import { TOP_ZONE_HEIGHT } from '@/shell/tabs/section-page';
import { colors } from '@/ui';

/** Lifts the pin of a sample home over the button that asks for the real one. */
const SAMPLE_PIN_LIFT = -80;

type HomeMapProps = { house: GroupRecord | null; scrollY: SharedValue<number> };

/** Behind the page: the streets around the home, or the whole country for those without one. */
export const HomeMap = ({ house, scrollY }: HomeMapProps) => (
  <MapBehind routeName="index" scrollY={scrollY} reveal={TOP_ZONE_HEIGHT}>
    {(size) => <MapPicture house={house} {...size} ground={colors.sectionBand.index} />}
  </MapBehind>
);

type MapPictureProps = Pick<HomeMapProps, 'house'> & { width: number; height: number; ground?: string };

function MapPicture({ house, ...view }: MapPictureProps) {
  if (!house) return <RegionMap {...view} focusY={TOP_ZONE_HEIGHT * 0.65} />;
  const place = houseCoordinates(house);
  return (
    <HouseMap
      {...view}
      {...(place ?? SAMPLE_HOME_COORDS)}
      locality={(place && house.addr_suburb) || undefined}
      showMarker={place !== null || lacksAddress(house)}
      markerOffsetY={place ? 0 : SAMPLE_PIN_LIFT}
      focusY={TOP_ZONE_HEIGHT / 2}
    />
  );
}
