import { EMPTY_ADDRESS, formatAddress, type PickedAddress } from '@/core/address';
import { failureWords, isNetworkError, WordedError } from '@/core/problems';
import { settings } from '@/core/settings';
import { randomUuid } from '@/platform/random';
import { GOOGLE_MAPS_KEY, mapsKeyHeaders } from './maps-key';

export type AddressSuggestion = {
  placeId: string;
  /** The street line. */
  primary: string;
  /** Suburb and state; may be empty. */
  secondary: string;
};

export type ResolvedAddress = Omit<PickedAddress, 'placeId' | 'hasHovi'>;

const MIN_LENGTH = 3;
const COUNTRY_AT_END = /, Australia$/i;

/** Whether addresses can be searched for; without it they are typed part by part. */
export const hasGooglePlaces = () => true;

/** The token of one search: all its requests, to the look-up of the chosen place, carry it. */
export const newPlacesSession = randomUuid;

/** Street addresses that go on from the typed text. */
export async function suggestAustralianAddresses(text: string, token: string): Promise<AddressSuggestion[]> {
  const input = text.trim();
  if (input.length < MIN_LENGTH) return [];
  const response = await fetch(`${settings.placesUrl}/v1/places:autocomplete`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json', ...keyHeaders() },
    body: JSON.stringify({
      input,
      sessionToken: token,
      includedRegionCodes: ['au'],
      includedPrimaryTypes: ['street_address', 'premise', 'subpremise'],
      languageCode: 'en-AU',
      regionCode: 'au',
    }),
  });
  if (!response.ok) throw new Error('Address search is unavailable');
  const { suggestions = [] } = (await response.json()) as { suggestions?: Suggestion[] };
  return suggestions.flatMap(({ placePrediction: place }) =>
    place?.placeId
      ? {
          placeId: place.placeId,
          primary: place.structuredFormat?.mainText?.text || place.text?.text || 'Address',
          secondary: place.structuredFormat?.secondaryText?.text ?? '',
        }
      : [],
  );
}

/** The whole address of a suggestion, with its place on the map. Fails with a sentence for the user. */
export async function retrieveAustralianAddress(placeId: string, token: string): Promise<ResolvedAddress> {
  const path = `/v1/places/${encodeURIComponent(placeId)}?sessionToken=${encodeURIComponent(token)}`;
  const response = await fetch(settings.placesUrl + path, {
    headers: { ...keyHeaders(), 'X-Goog-FieldMask': 'formattedAddress,addressComponents,location' },
  });
  if (!response.ok) throw new WordedError('Could not load that address.');
  const place = (await response.json()) as Place;
  const part = (length: 'longText' | 'shortText', ...types: string[]) => {
    const texts = types.map((type) => place.addressComponents?.find((entry) => entry.types?.includes(type)));
    return texts.map((entry) => entry?.[length]).find(Boolean) ?? '';
  };
  const parts = {
    unit: part('longText', 'subpremise'),
    number: part('longText', 'street_number'),
    street: part('longText', 'route'),
    suburb: part('longText', 'locality', 'postal_town', 'sublocality_level_1'),
    state: part('shortText', 'administrative_area_level_1') || EMPTY_ADDRESS.state,
    postcode: part('longText', 'postal_code'),
  };
  const { latitude: lat, longitude: lng } = place.location ?? {};
  if (!parts.street || lat === undefined || lng === undefined) {
    throw new WordedError('Select a complete Australian street address.');
  }
  const formatted = place.formattedAddress?.replace(COUNTRY_AT_END, '') ?? formatAddress(parts);
  return { parts, formatted, lat, lng };
}

/** Why the place of a suggestion could not be looked up. */
export const lookUpFailure = (error: unknown): string =>
  failureWords(
    error,
    isNetworkError(error) ? 'Couldn’t reach the address search.' : 'Could not load that address.',
  );

const keyHeaders = () => ({
  ...(GOOGLE_MAPS_KEY && { 'X-Goog-Api-Key': GOOGLE_MAPS_KEY }),
  ...mapsKeyHeaders(),
});

type Words = { text?: string };
type Suggestion = {
  placePrediction?: {
    placeId?: string;
    text?: Words;
    structuredFormat?: { mainText?: Words; secondaryText?: Words };
  };
};
type Place = {
  formattedAddress?: string;
  addressComponents?: { longText?: string; shortText?: string; types?: string[] }[];
  location?: { latitude?: number; longitude?: number };
};
