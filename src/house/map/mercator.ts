// The Web Mercator projection, in which map pictures are drawn.

export type Coordinates = { lat: number; lng: number };

const worldSize = (zoom: number) => 256 * 2 ** zoom;

function worldY(lat: number, zoom: number): number {
  const angle = (lat * Math.PI) / 180;
  return ((1 - Math.log(Math.tan(angle) + 1 / Math.cos(angle)) / Math.PI) / 2) * worldSize(zoom);
}

function latitudeAt(y: number, zoom: number): number {
  return (Math.atan(Math.sinh(Math.PI * (1 - (2 * y) / worldSize(zoom)))) * 180) / Math.PI;
}

/** Where a picture's centre must lie for a place to stand so many map pixels above it. */
export const centredBelow = ({ lat, lng }: Coordinates, pixels: number, zoom: number): Coordinates => ({
  lat: pixels ? latitudeAt(worldY(lat, zoom) + pixels, zoom) : lat,
  lng,
});
