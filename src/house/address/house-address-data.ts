import { addressToRow } from '@/core/address';
import { worded } from '@/core/error-words';
import { houseNameErrorMessage, setHouseName, updateGroupSettings } from '@/core/groups/groups';
import type { AddressParts } from '@/core/invitations/first-run';
import type { Coordinates } from '../map/mercator';

/** Without a place on the map the house page shows no pin. */
export const saveHouseAddress = (houseId: string, parts: AddressParts, place: Coordinates | null) =>
  updateGroupSettings(houseId, { ...addressToRow(parts), lat: place?.lat ?? null, lng: place?.lng ?? null });

/** Fails in words for the user. */
export const renameHouse = (houseId: string, name: string) =>
  worded(setHouseName(houseId, name), houseNameErrorMessage);
