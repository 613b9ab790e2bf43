import type { GroupRecord } from '@/core/records';
import { settings } from '@/core/settings';
import { blend } from '@/ui/base/palette';
import { GOOGLE_MAPS_KEY } from '../places/maps-key';
import { type Coordinates, centredBelow } from './mercator';

/** Where a house's map is centred as long as the house has no place on it. */
export const SAMPLE_HOME_COORDS: Coordinates = { lat: -33.8688, lng: 151.2093 };

/** Null for a home without a place on the map. */
export const houseCoordinates = ({ lat, lng }: Pick<GroupRecord, 'lat' | 'lng'>) =>
  lat === null || lng === null ? null : { lat, lng };

/** An address that is known may have no place on the map; there is nothing to set then. */
export const lacksAddress = (house: Pick<GroupRecord, 'lat' | 'lng' | 'address'>) =>
  !houseCoordinates(house) && !house.address;

/** Counts up when the style below changes, so that no old picture is taken from a cache. */
const GOOGLE_MAP_STYLE_VERSION = 6;

const PICTURE_WIDTH = 640;
const HOUSE_ZOOM = 13;

type MapColours = { ground: string; ink: string; dark: boolean };
export type MapOptions = { zoom?: number; extraStyles?: readonly string[]; styleVersion?: number };

type MapView = Coordinates & { width: number; height: number } & MapColours;

const pictureHeight = (width: number, height: number) =>
  Math.min(PICTURE_WIDTH, Math.max(1, Math.round((PICTURE_WIDTH * height) / width)));

/** The address of a map picture in the colours of the page behind it; null without a key. */
export function googleStaticMapUrl(
  { lat, lng, width, height, ...colours }: MapView,
  { zoom = HOUSE_ZOOM, extraStyles = [], styleVersion = GOOGLE_MAP_STYLE_VERSION }: MapOptions = {},
  key = GOOGLE_MAPS_KEY,
): string | null {
  if (!key) return null;
  const query = [
    `center=${lat},${lng}`,
    `zoom=${zoom}`,
    `size=${PICTURE_WIDTH}x${pictureHeight(width, height)}`,
    'scale=2',
    'maptype=roadmap',
    ...[...stylesFor(colours), ...extraStyles].map((rule) => `style=${encodeURIComponent(rule)}`),
    `hovi_style=${styleVersion}`,
    `key=${encodeURIComponent(key)}`,
  ];
  return `${settings.mapPicturesUrl}/maps/api/staticmap?${query.join('&')}`;
}

/** The centre of the picture that shows a place at a height of the view, which the picture covers. */
export function focusedCentre(
  place: Coordinates,
  { width, height, focusY }: { width: number; height: number; focusY: number },
  zoom = HOUSE_ZOOM,
): Coordinates {
  const scale = Math.max(width / PICTURE_WIDTH, height / pictureHeight(width, height));
  return centredBelow(place, (height / 2 - focusY) / scale, zoom);
}

function stylesFor({ ground, ink, dark }: MapColours): string[] {
  const colour = (hex: string) => `color:0x${hex.slice(1)}`;
  const [local, arterial, highway] = dark ? [0.07, 0.13, 0.2] : [0.04, 0.09, 0.14];
  const road = (kind: string, share = 0) =>
    `feature:road.${kind}|element:geometry|${colour(blend(ground, ink, share))}`;
  const water = dark ? blend(ground, '#123A4A', 0.6) : blend(ground, '#BFDCE4', 0.55);
  return [
    'feature:poi|visibility:off',
    'feature:transit|visibility:off',
    'feature:all|element:labels|visibility:off',
    'feature:administrative|element:geometry|visibility:off',
    `feature:landscape|element:geometry|${colour(ground)}`,
    road('local', local),
    road('arterial', arterial),
    road('highway', highway),
    `feature:water|element:geometry|${colour(water)}`,
  ];
}
