import { settings } from '@/core/settings';
import { isAndroid } from '@/ui';

/** A place that the geocoder knows under the address asked for. */
export type GeocodeMatch = {
  lat: number;
  lng: number;
  /** As the geocoder writes them. */
  normalised: { number?: string; street?: string; suburb?: string; state?: string; postcode?: string };
};

const STATE_CODES: Record<string, string> = {
  'new south wales': 'NSW',
  victoria: 'VIC',
  queensland: 'QLD',
  'south australia': 'SA',
  'western australia': 'WA',
  tasmania: 'TAS',
  'northern territory': 'NT',
  'australian capital territory': 'ACT',
};

const HEADERS = {
  Accept: 'application/json',
  // The service wants to know who asks; browsers keep this header to themselves.
  ...(isAndroid && { 'User-Agent': `Hovi/1.0 (${settings.webOrigin})` }),
};

/** Where an address lies, in one line; nowhere too when the geocoder cannot be reached. */
export async function geocodeAll(query: string, limit = 5): Promise<GeocodeMatch[]> {
  const text = query.trim();
  if (!text) return [];
  try {
    const search = `format=json&addressdetails=1&limit=${limit}&q=${encodeURIComponent(text)}`;
    const response = await fetch(`${settings.geocoderUrl}/search?${search}`, { headers: HEADERS });
    if (!response.ok) return [];
    const rows = ((await response.json()) as Row[] | null) ?? [];
    return rows.map(matchOf).filter(({ lat, lng }) => Number.isFinite(lat) && Number.isFinite(lng));
  } catch {
    return [];
  }
}

export const geocode = async (query: string): Promise<GeocodeMatch | null> =>
  (await geocodeAll(query, 1))[0] ?? null;

type Row = { lat?: string; lon?: string; address?: Record<string, string | undefined> };

function matchOf({ lat = '', lon = '', address = {} }: Row): GeocodeMatch {
  const { state } = address;
  return {
    lat: Number.parseFloat(lat),
    lng: Number.parseFloat(lon),
    normalised: {
      number: address.house_number,
      street: address.road,
      suburb: address.suburb ?? address.city ?? address.town ?? address.village ?? address.municipality,
      state: (state && (STATE_CODES[state.toLowerCase()] ?? state)) || undefined,
      postcode: address.postcode,
    },
  };
}
