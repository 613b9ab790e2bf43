import {
  addressFromHouse,
  addressToRow,
  COUNTRY,
  formatAddress,
  hasAddress,
  type PickedAddress,
} from '@/core/address';
import { supabase } from '@/core/backend/client';
import { twice } from '@/core/backend/twice';
import { updateProfile } from './profiles';

/** Keeps the user's address, which nobody else reads, and shows its suburb on their profile. */
export async function saveProfileAddress(userId: string, address: PickedAddress): Promise<void> {
  const { parts, formatted, lat, lng, placeId } = address;
  const columns = addressToRow(parts);
  const row = {
    ...columns,
    user_id: userId,
    address: formatted?.trim() || columns.address,
    lat: Number.isFinite(lat) ? lat : null,
    lng: Number.isFinite(lng) ? lng : null,
    place_id: placeId?.trim() || null,
  };
  await twice(() => supabase.from('profile_addresses').upsert(row, { onConflict: 'user_id' }).throwOnError());
  await updateProfile(userId, { city: row.addr_suburb, country: COUNTRY });
}

/** The user's own address; null without one, and for one that has no place on the map. */
export async function fetchProfileAddress(userId: string): Promise<PickedAddress | null> {
  const { data: row } = await supabase
    .from('profile_addresses')
    .select('*')
    .eq('user_id', userId)
    .maybeSingle()
    .throwOnError();
  if (!row) return null;
  const { address, lat, lng, place_id } = row;
  const parts = addressFromHouse(row);
  if (!hasAddress(parts) || lat === null || lng === null) return null;
  return { parts, formatted: address?.trim() || formatAddress(parts), lat, lng, placeId: place_id ?? '' };
}
