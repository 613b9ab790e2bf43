import type { AddressParts } from '@/core/address';
import type { Coordinates } from '../map/mercator';
import type { GeocodeMatch } from '../places/geocoder';

/** What the geocoder makes of a typed address, for the user to confirm. */
export type Review = {
  parts: AddressParts;
  place: Coordinates;
  /** The suburbs that the address may lie in. */
  suburbs: string[];
};

/** The first match completes what was typed; unit and number stay as typed, for they are not looked up. */
export function reviewOf(typed: AddressParts, matches: readonly [GeocodeMatch, ...GeocodeMatch[]]): Review {
  const [{ lat, lng, normalised }] = matches;
  const parts = {
    ...typed,
    street: normalised.street || typed.street,
    suburb: normalised.suburb || typed.suburb,
    state: normalised.state || typed.state,
    postcode: normalised.postcode || typed.postcode,
  };
  const suburbs = [...matches.map((match) => match.normalised.suburb), typed.suburb.trim(), parts.suburb];
  return {
    parts,
    place: { lat, lng },
    suburbs: [...new Set(suburbs.filter((suburb): suburb is string => !!suburb))],
  };
}
