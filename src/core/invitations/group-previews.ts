import type { Answer } from '@/core/backend/answers';
import { lookUp } from '@/core/backend/ask';
import { WordedError } from '@/core/problems';

/** What somebody with a join code learns of the group behind it, signed in or not. */
export type HouseInvitePreview = NonNullable<Answer<'preview_house_invite'>>;

export type TripInvitePreview = Answer<'preview_trip_invite'>;

/** The trip as shown before signing in. */
export type TripCardPreview = Answer<'preview_trip_card_anon'>;

/** A claim code is not found here: `previewClaim` knows it. */
export async function fetchHousePreview(code: string): Promise<HouseInvitePreview> {
  const preview = await lookUp('preview_house_invite', { p_code: code });
  if (!preview) throw new WordedError('Could not find that invite.', { code: 'WH001' });
  return preview;
}

export const previewTripInvite = (code: string) => lookUp('preview_trip_invite', { p_code: code });

const previewTripCardAnon = (code: string) => lookUp('preview_trip_card_anon', { p_code: code });

/** For codes that wait for a sign-in: asked for once in a run, so that the welcome screens have them at once. */
export const parkedInvitePreview = keptByCode(fetchHousePreview);
export const parkedTripCard = keptByCode(previewTripCardAnon);

/** One request for each code, shared by all who ask; a failed one is forgotten. */
function keptByCode<Preview>(fetchPreview: (code: string) => Promise<Preview>) {
  const requests = new Map<string, Promise<Preview>>();
  return (code: string): Promise<Preview> => {
    const known = requests.get(code);
    if (known) return known;
    const request = fetchPreview(code);
    requests.set(code, request);
    request.catch(() => requests.delete(code));
    return request;
  };
}

/** Lets what draws a trip draw a preview of one. */
export const previewAsGroup = ({
  group_id,
  name,
  settings,
}: Pick<TripCardPreview, 'group_id' | 'name' | 'settings'>) => ({ id: group_id, name, settings });
