import type { Answer } from '@/core/backend/answers';
import { ask } from '@/core/backend/ask';

/** Whether a house exists at a place of the address search; null when the backend gives no answer. */
export async function addressHasHovi(placeId: string): Promise<boolean | null> {
  if (!placeId) return null;
  return ask('address_has_hovi', { p_place_id: placeId }).then(
    (answer) => answer === true,
    () => null,
  );
}

/** What is known of a house beyond its preview. */
export type HouseCardExtras = NonNullable<Answer<'preview_house_card'>>;

export async function fetchCardExtras(code: string): Promise<HouseCardExtras | null> {
  const card = await ask('preview_house_card', { p_code: code }).catch(() => null);
  if (typeof card?.people !== 'number' || typeof card.seats !== 'number') return null;
  const faces = Array.isArray(card.faces) ? card.faces.slice(0, 3) : [];
  return { people: card.people, seats: card.seats, faces };
}
