/*
 * Checks both address look-ups against a fetch that answers from a queue. Each test queues its
 * replies first and then makes the calls that use them up in the same order, so a missing or extra
 * reply shifts what follows it. What was sent is read back from the calls the spy recorded.
 */
import { geocodeAll } from './geocoder';
import { retrieveAustralianAddress, suggestAustralianAddresses } from './places';

// Jest lifts these mocks above the imports, so the modules under test already load with Android as
// their platform.
jest.mock('react-native', () => ({ Platform: { OS: 'android', select: () => undefined } }));
jest.mock('@/platform/backend-address', () => ({ defaultBackendUrl: () => 'http://backend' }));
jest.mock('@/platform/random', () => ({ randomUuid: () => 'token' }));
jest.mock('@/ui', () => ({ isAndroid: true }));

const asked = jest.spyOn(globalThis, 'fetch');
const answer = (body: unknown, status = 200) =>
  asked.mockResolvedValueOnce(new Response(JSON.stringify(body), { status }));

// Drops unused replies along with the recorded calls, so calls[0] is the first request of the
// running test.
beforeEach(() => asked.mockReset());

/**
 * The type sits behind another one: a look-up that compared only the first entry would miss it.
 */
const part = (type: string, longText: string, shortText = longText) => ({
  types: ['x', type],
  longText,
  shortText,
});
const location = { latitude: -37.8, longitude: 144.9 };

test('suggestions keep what they are called, and those that lead nowhere are left out', async () => {
  // Three characters as typed but two once trimmed, which is under the minimum, so it returns
  // before any fetch.
  expect(await suggestAustralianAddresses('ab ', 'token')).toEqual([]);
  expect(asked).not.toHaveBeenCalled();
  const named = (placeId: string, more = {}) => ({ placePrediction: { placeId, ...more } });
  // The entry without a placeId is dropped. The others take their title from mainText, then text,
  // then the fixed word "Address".
  answer({
    suggestions: [
      named('1', { structuredFormat: { mainText: { text: '1 A St' }, secondaryText: { text: 'B VIC' } } }),
      { placePrediction: { text: { text: 'nowhere' } } },
      named('2', { text: { text: '2 A St, B' } }),
      named('3'),
    ],
  });
  const found = await suggestAustralianAddresses(' 1 A st', 'token');
  expect(found.map(({ primary, secondary }) => [primary, secondary])).toEqual([
    ['1 A St', 'B VIC'],
    ['2 A St, B', ''],
    ['Address', ''],
  ]);
  expect(JSON.parse(String(asked.mock.calls[0]![1]?.body))).toMatchObject({
    input: '1 A st',
    sessionToken: 'token',
  });
  answer({}, 503);
  await expect(suggestAustralianAddresses('1 A st', 'token')).rejects.toThrow(
    'Address search is unavailable',
  );
});

test('a place becomes an address only with a street and a location', async () => {
  // Only the country at the very end is cut, in whatever case; the earlier ", Australia" stays.
  // With no locality or postal_town the suburb falls to sublocality_level_1, and the missing
  // postcode becomes an empty string.
  answer({
    formattedAddress: '3/12 Wattle St, Australia, Sampleton VIC 3000, AUSTRALIA',
    addressComponents: [
      part('subpremise', '3'),
      part('street_number', '12'),
      part('route', 'Wattle Street'),
      part('sublocality_level_1', 'Sampleton'),
      part('administrative_area_level_1', 'Victoria', 'VIC'),
    ],
    location,
  });
  expect(await retrieveAustralianAddress('a/b', 'token')).toEqual({
    parts: {
      unit: '3',
      number: '12',
      street: 'Wattle Street',
      suburb: 'Sampleton',
      state: 'VIC',
      postcode: '',
    },
    formatted: '3/12 Wattle St, Australia, Sampleton VIC 3000',
    lat: -37.8,
    lng: 144.9,
  });
  expect(String(asked.mock.calls[0]![0])).toContain('/v1/places/a%2Fb?');
  // Without formattedAddress the line is put together from the parts, and the state comes from
  // EMPTY_ADDRESS.
  answer({ addressComponents: [part('route', 'Wattle Street')], location });
  expect(await retrieveAustralianAddress('a', 'token')).toMatchObject({ formatted: 'Wattle Street, NSW' });
  // One place lacks the street, the other the location; a formattedAddress makes up for neither.
  for (const place of [{ location }, { addressComponents: [part('route', 'Wattle Street')] }]) {
    answer({ ...place, formattedAddress: 'Somewhere' });
    await expect(retrieveAustralianAddress('a', 'token')).rejects.toThrow(
      'Select a complete Australian street address',
    );
  }
});

test('the geocoder never fails, and drops what has no place', async () => {
  const row = (lat: string, address = {}) => ({ lat, lon: '151.2', address });
  // "?" parses to NaN and its row is dropped. "VICTORIA" is lower-cased to find its code, while a
  // state outside the table is kept as written.
  answer([
    row('?'),
    row('-33.8', { road: 'Wattle Street', town: 'Sampleton', state: 'VICTORIA' }),
    row('-33.9', { suburb: 'Inner', city: 'Outer', state: 'Elsewhere' }),
  ]);
  const found = await geocodeAll('Wattle & Street');
  expect(found.map(({ lat, normalised: { suburb, state } }) => [lat, suburb, state])).toEqual([
    [-33.8, 'Sampleton', 'VIC'],
    [-33.9, 'Inner', 'Elsewhere'],
  ]);
  // An ampersand left unencoded would end the q parameter after "Wattle ".
  expect(String(asked.mock.calls[0]![0])).toMatch(/&limit=5&q=Wattle%20%26%20Street$/);
  answer(null);
  expect(await geocodeAll('x')).toEqual([]);
  asked.mockRejectedValueOnce(new TypeError('fetch failed'));
  expect(await geocodeAll('x')).toEqual([]);
});
