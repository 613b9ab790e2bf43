import type { Answer } from '@/core/backend/answers';
import { ask, lookUp } from '@/core/backend/ask';
import { underKeptId } from '@/core/backend/lost-answers';
import { twice } from '@/core/backend/twice';
import { dataChanged } from '@/core/data/data-changed';
import { forgetServedInvite } from '@/core/invitations/parked-codes';
import { failureWords } from '@/core/problems';
import type { GroupRecord } from '@/core/records';
import { track } from '@/core/statistics/usage-statistics';

/** How many days a claim code works. */
export const CLAIM_TTL_DAYS = 7;

export const CLAIM_ERROR = { NOT_FOUND: 'WC001', EXPIRED: 'WC002', CLAIMED: 'WC003' } as const;

export type ClaimPreview = Answer<'preview_claim'>;

/** Makes a spot in the house for somebody who is not on Hovi yet. */
export async function addPlaceholderMember(
  groupId: string,
  name: string,
): Promise<{ id: string; name: string }> {
  const seat = { p_group: groupId, p_name: name.trim() };
  const spot = await underKeptId(seat, (p_id) =>
    twice(() => ask('add_placeholder_member', { ...seat, p_id })),
  );
  dataChanged();
  return spot;
}

/** The user takes over a trip guest's share: everything logged against the guest becomes theirs. */
export async function absorbPlaceholder(groupId: string, placeholderId: string): Promise<void> {
  await twice(() => ask('absorb_placeholder', { p_group: groupId, p_placeholder: placeholderId }));
  dataChanged();
}

/** The spot leaves the group; its past expenses stay on record. */
export async function removePlaceholder(groupId: string, profileId: string): Promise<void> {
  await twice(() => ask('remove_placeholder', { p_group: groupId, p_profile: profileId }));
  dataChanged();
}

/** The code with which the person whom a spot stands for takes it over: the one that is out, unless it is to end. */
export const createClaimCode = (groupId: string, profileId: string, anew = false) =>
  twice(() => ask('create_claim_code', { p_group: groupId, p_profile: profileId, p_new: anew }));

const asCode = (text: string) => text.trim().toUpperCase();

export const previewClaim = (code: string) => lookUp('preview_claim', { p_code: asCode(code) });

/** The user takes over a spot, and is then in its group. */
export async function claimPlaceholder(code: string): Promise<Pick<GroupRecord, 'id' | 'type'> | null> {
  const group = await twice(() => ask('claim_placeholder', { p_code: asCode(code) }));
  await forgetServedInvite(code);
  dataChanged();
  if (group?.type === 'trip') track('trip_joined', { trip_id: group.id, via: 'claim' });
  else if (group) track('house_joined', { house_id: group.id, via: 'claim' });
  return group;
}

/** Also for the making of claim codes. */
export const placeholderErrorMessage = (error: unknown) => failureWords(error, 'Something went wrong.');

export const claimErrorMessage = (error: unknown) => failureWords(error, 'Could not read that code.');
