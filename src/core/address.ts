import type { GroupRecord } from '@/core/records';

// Street addresses, all of them Australian: the country is never a part of one.

/** An absent part is the empty text. */
export type AddressParts = {
  unit: string;
  number: string;
  street: string;
  suburb: string;
  state: string;
  postcode: string;
};

/** An address chosen in the address search. */
export type PickedAddress = {
  parts: AddressParts;
  /** In one line. */
  formatted: string;
  lat: number;
  lng: number;
  placeId: string;
  /** Whether a house exists at that place; null when the backend gave no answer. */
  hasHovi?: boolean | null;
};

type AddressColumns = Pick<
  GroupRecord,
  'addr_unit' | 'addr_number' | 'addr_street' | 'addr_suburb' | 'addr_state' | 'addr_postcode' | 'address'
>;

export const COUNTRY = 'Australia';

export const EMPTY_ADDRESS: AddressParts = {
  unit: '',
  number: '',
  street: '',
  suburb: '',
  state: 'NSW',
  postcode: '',
};

export const STATES = [
  { value: 'NSW', label: 'NSW · New South Wales' },
  { value: 'VIC', label: 'VIC · Victoria' },
  { value: 'QLD', label: 'QLD · Queensland' },
  { value: 'WA', label: 'WA · Western Australia' },
  { value: 'SA', label: 'SA · South Australia' },
  { value: 'TAS', label: 'TAS · Tasmania' },
  { value: 'ACT', label: 'ACT · Aust. Capital Territory' },
  { value: 'NT', label: 'NT · Northern Territory' },
] as const;

const present = (parts: string[], between: string) => parts.filter(Boolean).join(between);

/** "3/12 Wattle Street"; a unit alone is no line. */
export function line1({ unit, number, street }: AddressParts): string {
  const line = present([number, street], ' ').trim();
  return line && unit ? `${unit}/${line}` : line;
}

/** "Sampleton VIC 3000". */
export const line2 = ({ suburb, state, postcode }: AddressParts) =>
  present([suburb, state, postcode], ' ').trim();

/** The address in one line. One that holds no more than its default state is just that state. */
export const formatAddress = (parts: AddressParts) => present([line1(parts), line2(parts)], ', ');

/** What to ask a geocoder for: it knows buildings, not the units in them. */
export function geocodeQuery(parts: AddressParts): string {
  const line = formatAddress({ ...parts, unit: '' });
  return line && `${line}, ${COUNTRY}`;
}

/** Whether an address has been set. */
export const hasAddress = ({ street }: Pick<AddressParts, 'street'>) => street.trim() !== '';

export const addressFromHouse = (row: Partial<AddressColumns>): AddressParts => ({
  unit: row.addr_unit ?? '',
  number: row.addr_number ?? '',
  street: row.addr_street ?? '',
  suburb: row.addr_suburb ?? '',
  state: row.addr_state ?? EMPTY_ADDRESS.state,
  postcode: row.addr_postcode ?? '',
});

export function addressToRow(parts: AddressParts): AddressColumns {
  const filled = (text: string) => text.trim() || null;
  return {
    addr_unit: filled(parts.unit),
    addr_number: filled(parts.number),
    addr_street: filled(parts.street),
    addr_suburb: filled(parts.suburb),
    addr_state: filled(parts.state),
    addr_postcode: filled(parts.postcode),
    address: hasAddress(parts) ? formatAddress(parts) : null,
  };
}
