/*
 * Makes suggestions and their details out of the typed text alone, and joins address parts into
 * lines for display.
 */
import type { AddressParts, PickedAddress } from '@/core/invitations/first-run';

export type AddressSuggestion = { placeId: string; primary: string; secondary: string };
export const newPlacesSession = () => String(Math.random());
export async function suggestAustralianAddresses(text: string, _token: string): Promise<AddressSuggestion[]> {
  // The placeId carries what the retrieval needs: "Elm" gives "elm-1", "elm-2" and "elm-3", and
  // "elm-2" is later split into street "elm" and number "2".
  return [1, 2, 3].map((n) => ({
    placeId: `${text.trim().toLowerCase()}-${n}`,
    primary: `${n} ${text.trim()} Street`,
    secondary: 'Sampleton VIC, Australia',
  }));
}
export async function retrieveAustralianAddress(
  placeId: string,
  _token: string,
): Promise<Omit<PickedAddress, 'placeId'>> {
  const [street, number] = placeId.split('-');
  return {
    parts: {
      unit: '',
      number: number!,
      street: `${street} Street`,
      suburb: 'Sampleton',
      state: 'VIC',
      postcode: '3000',
    },
    formatted: `${number} ${street} Street, Sampleton VIC 3000`,
    lat: -37.8,
    lng: 144.9,
  };
}

const present = (parts: string[], between: string) => parts.filter(Boolean).join(between);
/**
 * Empty parts vanish with their separator: unit "2", number "5" and "Elm Street" give "2/5 Elm
 * Street", and without a unit "5 Elm Street".
 */
export const line1 = ({ unit, number, street }: AddressParts) =>
  present([unit, present([number, street], ' ')], '/');
export const line2 = ({ suburb, state, postcode }: AddressParts) => present([suburb, state, postcode], ' ');
export const addressInOneLine = (parts: AddressParts) => present([line1(parts), line2(parts)], ', ');
