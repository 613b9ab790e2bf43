import { supabase } from '@/core/backend/client';
import type { PickedAddress } from '@/core/invitations/first-run';

const COUNTRY = 'Australia';

/** Keeps the user's address, which nobody else reads, and shows its suburb on their profile. */
export async function saveProfileAddress(userId: string, address: PickedAddress): Promise<void> {
  const { parts, formatted, lat, lng, placeId } = address;
  const filled = (text: string | null | undefined) => text?.trim() || null;
  const row = {
    user_id: userId,
    addr_unit: filled(parts.unit),
    addr_number: filled(parts.number),
    addr_street: filled(parts.street),
    addr_suburb: filled(parts.suburb),
    addr_state: filled(parts.state),
    addr_postcode: filled(parts.postcode),
    address: filled(formatted),
    lat: Number.isFinite(lat) ? lat : null,
    lng: Number.isFinite(lng) ? lng : null,
    place_id: filled(placeId),
  };
  await supabase.from('profile_addresses').upsert(row, { onConflict: 'user_id' }).throwOnError();
  const place = { city: row.addr_suburb, country: COUNTRY };
  await supabase.from('profiles').update(place).eq('id', userId).throwOnError();
}
