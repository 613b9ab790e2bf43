import type { PickedAddress } from '@/core/address';
import type { UsernameCheck } from '@/core/people/use-username-check';
import type { ProfileRecord } from '@/core/records';

/** The profile as it stands in its fields. */
export type ProfileFields = {
  name: string;
  username: string;
  /** The year since which the user has lived in the country, as typed. */
  arrived: string;
  /** Chosen since the screen opened. */
  address: PickedAddress | null;
};

type Stored = Pick<ProfileRecord, 'name' | 'username' | 'arrived_year'>;

export const fieldsOf = ({ name, username, arrived_year }: Stored): ProfileFields => ({
  name: name ?? '',
  username: username ?? '',
  arrived: arrived_year === null ? '' : String(arrived_year),
  address: null,
});

/** What saving the fields would change, and what of it cannot be saved. */
export function profileChanges(
  fields: ProfileFields,
  stored: Stored,
  savedAddress: PickedAddress | null,
  check: Pick<UsernameCheck, 'value' | 'verdict'>,
  canArriveIn: (year: number) => boolean,
) {
  const name = fields.name.trim();
  const typedYear = fields.arrived.trim();
  const year = typedYear ? Number(typedYear) : null;
  const username = check.value && check.value !== stored.username ? check.value : null;
  const address = addressToSave(fields.address, savedAddress);
  return {
    name,
    year,
    /** Null when it stays. */
    username,
    address,
    any:
      username !== null || name !== stored.name || address !== null || year !== (stored.arrived_year ?? null),
    nameOk: name !== '',
    usernameOk: username === null || check.verdict === 'ok',
    // A year that was stored long ago may lie outside of what can be chosen today.
    yearOk: year === null || year === stored.arrived_year || canArriveIn(year),
  };
}

/** The chosen address, unless it is the saved one. */
function addressToSave(picked: PickedAddress | null, saved: PickedAddress | null): PickedAddress | null {
  return picked && !(saved && samePlace(picked, saved)) ? picked : null;
}

function samePlace(one: PickedAddress, other: PickedAddress): boolean {
  if (one.placeId || other.placeId) return one.placeId === other.placeId;
  return one.formatted.trim() === other.formatted.trim();
}
