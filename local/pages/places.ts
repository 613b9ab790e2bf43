/*
 * Answers address autocomplete, geocoder searches and place details from a small table built when
 * the module loads. A suggestion's id spells out street, house number and unit, and the details
 * path decodes it, so nothing has to be remembered between the two calls. Text that matches no
 * sample street becomes a place of its own.
 */
import { type Answer, type Call, readObject } from '../http';

type Street = { street: string; suburb: string; state: string; postcode: string; lat: number; lng: number };

/**
 * The order counts: the first suburb receives streets that people type themselves, and positions
 * here decide the numbers in place ids.
 */
const SUBURBS: readonly (Omit<Street, 'street'> & { stateName: string })[] = [
  {
    suburb: 'Newtown',
    state: 'NSW',
    stateName: 'New South Wales',
    postcode: '2042',
    lat: -33.897,
    lng: 151.179,
  },
  { suburb: 'Brunswick', state: 'VIC', stateName: 'Victoria', postcode: '3056', lat: -37.766, lng: 144.96 },
  { suburb: 'West End', state: 'QLD', stateName: 'Queensland', postcode: '4101', lat: -27.481, lng: 153.004 },
  {
    suburb: 'Fremantle',
    state: 'WA',
    stateName: 'Western Australia',
    postcode: '6160',
    lat: -32.056,
    lng: 115.747,
  },
];
const STREETS = [
  'Wattle Street',
  'Banksia Street',
  'Station Street',
  'Station Road',
  'King Street',
  'Myrtle Lane',
];

/** Made-up streets, each in every suburb. */
const PLACES = STREETS.flatMap((street, row) =>
  SUBURBS.map((suburb, column) => ({
    ...suburb,
    street,
    lat: suburb.lat + row / 1000,
    lng: suburb.lng + column / 1000,
  })),
);
const NUMBERS = ['12', '7', '31'];

/** The address search and the geocoder of this machine, with a few sample addresses behind the outside paths. */
export function samplePlaces({ method, path, query, body }: Call): Answer | null {
  if (method === 'POST' && path === 'places/v1/places:autocomplete') {
    const { input } = readObject(body) ?? {};
    return { status: 200, body: { suggestions: suggest(String(input ?? '')) } };
  }
  if (method === 'GET' && path === 'places/search') {
    // A missing, zero or unreadable limit becomes 5.
    const rows = find(query.get('q') ?? '').slice(0, Number(query.get('limit')) || 5);
    return { status: 200, body: rows.map(geocoderRow) };
  }
  // The last two parts are house number and unit, and the unit may be empty. `sample-5-12-3` is
  // place 5, number 12, unit 3: with four suburbs to a street, index 5 is Banksia Street in
  // Brunswick.
  const id = /^places\/v1\/places\/sample-([\w-]+)-(\d+)-(\d*)$/.exec(path);
  const place = id && placeOf(id[1]!);
  return method === 'GET' && place ? { status: 200, body: wholeAddress(place, id[2]!, id[3]!) } : null;
}

/** The places that a typed text may mean, by the beginnings of their words. */
function find(text: string) {
  // Numbers of up to three digits are dropped as house or unit numbers; four digits stay, since
  // they may be a postcode. "12 wattle st newtown" leaves "wattle", "st" and "newtown", which
  // together fit one place.
  const words = text
    .toLowerCase()
    .split(/[\s,/]+/)
    .filter((word) => word && word !== 'australia' && !/^\d{1,3}$/.test(word));
  return PLACES.filter(({ street, suburb, state, postcode }) => {
    const known = `${street} ${suburb} ${state} ${postcode}`.toLowerCase().split(' ');
    // `every` is true for an empty list, so without the length test an empty text would find all
    // 24 places.
    return words.length > 0 && words.every((word) => known.some((entry) => entry.startsWith(word)));
  });
}

/** Whoever tries the app types their own street: it gets a place in the first suburb. */
function ownPlace(text: string): (typeof PLACES)[number][] {
  // "3/12 Elm Street, Carlton" gives "Elm Street": the part before the first comma, without
  // leading digits, blanks and slashes. If nothing remains, there is no place.
  const street = text
    .split(',')[0]!
    .replace(/^[\d\s/]+/, '')
    .trim();
  return street ? [{ ...SUBURBS[0]!, street }] : [];
}

/** The name of a place in ids: its number, or its street spelled in hexadecimal. */
function nameOf(place: (typeof PLACES)[number]): string {
  // `indexOf` compares by identity, so it finds entries taken from `PLACES`, while the fresh
  // object from `ownPlace` gives -1. Hexadecimal keeps any typed street within the characters that
  // the id pattern accepts.
  const index = PLACES.indexOf(place);
  return index < 0 ? `own${Buffer.from(place.street).toString('hex')}` : String(index);
}

/**
 * An index outside the table gives undefined, which `samplePlaces` turns into null.
 */
const placeOf = (name: string) =>
  name.startsWith('own') ? ownPlace(Buffer.from(name.slice(3), 'hex').toString())[0] : PLACES[Number(name)];

function suggest(text: string): object[] {
  // "3/12 King" gives unit 3 and number 12; "12 King" leaves the unit empty.
  const [, unit = '', typed] = /^\s*(?:(\d+)\s*\/\s*)?(\d{1,4})\b/.exec(text) ?? [];
  const known = find(text);
  const places = known.length ? known : ownPlace(text);
  // Numbers form the outer loop: "king street" fits four suburbs, so the five suggestions are
  // number 12 in each of them and then number 7 in Newtown.
  return (typed ? [typed] : NUMBERS)
    .flatMap((number) => places.map((place) => ({ number, place })))
    .slice(0, 5)
    .map(({ number, place }) => {
      const main = `${unit && `${unit}/`}${number} ${place.street}`;
      const rest = `${place.suburb} ${place.state}, Australia`;
      return {
        placePrediction: {
          placeId: `sample-${nameOf(place)}-${number}-${unit}`,
          text: { text: `${main}, ${rest}` },
          structuredFormat: { mainText: { text: main }, secondaryText: { text: rest } },
        },
      };
    });
}

/**
 * Long and short text differ only for the state, as in "New South Wales" and "NSW". Without a unit
 * the `subpremise` part is left out altogether.
 */
function wholeAddress(place: (typeof PLACES)[number], number: string, unit: string): object {
  const part = (type: string, longText: string, shortText = longText) => ({
    longText,
    shortText,
    types: [type],
  });
  return {
    formattedAddress: `${unit && `${unit}/`}${number} ${place.street}, ${place.suburb} ${place.state} ${place.postcode}, Australia`,
    addressComponents: [
      ...(unit ? [part('subpremise', unit)] : []),
      part('street_number', number),
      part('route', place.street),
      part('locality', place.suburb),
      part('administrative_area_level_1', place.stateName, place.state),
      part('postal_code', place.postcode),
    ],
    location: { latitude: place.lat, longitude: place.lng },
  };
}

/**
 * Coordinates are strings in this answer, but numbers in `wholeAddress`.
 */
const geocoderRow = ({ street, suburb, stateName, postcode, lat, lng }: (typeof PLACES)[number]) => ({
  lat: String(lat),
  lon: String(lng),
  address: { road: street, suburb, state: stateName, postcode },
});
