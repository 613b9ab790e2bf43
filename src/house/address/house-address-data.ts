import { addressToRow } from '@/core/address';
import { houseNameErrorMessage, setHouseName, updateGroupSettings } from '@/core/groups/groups';
import type { AddressParts } from '@/core/invitations/first-run';
import { WordedError } from '@/core/problems';
import type { Coordinates } from '../map/mercator';

/** Without a place on the map the house page shows no pin. */
export const saveHouseAddress = (houseId: string, parts: AddressParts, place: Coordinates | null) =>
  updateGroupSettings(houseId, { ...addressToRow(parts), lat: place?.lat ?? null, lng: place?.lng ?? null });

/** A refusal to rename the house, in words for the user. */
export class NameFailure extends WordedError {}

export async function renameHouse(houseId: string, name: string): Promise<void> {
  try {
    await setHouseName(houseId, name);
  } catch (error) {
    throw new NameFailure(houseNameErrorMessage(error), error);
  }
}
