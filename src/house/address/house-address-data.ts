import { type AddressParts, addressToRow } from '@/core/address';
import { worded } from '@/core/error-words';
import { houseNameErrorMessage, setHouseName, updateGroupSettings } from '@/core/groups/groups';
import type { Coordinates } from '../map/mercator';

/** Newcomers at the same address find the house by the id that the address search has for it. */
export type HousePlace = Coordinates & { placeId: string | null };

/** Without a place on the map the house page shows no pin. */
export const saveHouseAddress = (houseId: string, parts: AddressParts, place: HousePlace | null) =>
  updateGroupSettings(houseId, {
    ...addressToRow(parts),
    lat: place?.lat ?? null,
    lng: place?.lng ?? null,
    place_id: place?.placeId ?? null,
  });

/** Fails in words for the user. */
export const renameHouse = (houseId: string, name: string) =>
  worded(setHouseName(houseId, name), houseNameErrorMessage);
