import { ask } from '@/core/backend/ask';
import { callFunction } from '@/core/backend/call-function';
import { supabase } from '@/core/backend/client';
import { twice } from '@/core/backend/twice';
import { failureWords, provesNothingChanged } from '@/core/problems';
import { pickImage } from '@/platform/images';
import { randomUuid } from '@/platform/random';
import { base64ToArrayBuffer } from './base64';
import { discardPhotos } from './discard-photos';
import { squarePhotoBase64 } from './encode';
import type { SeatPhoto, WithSeatPhoto } from './seat-photo';
import { createSignedAddresses } from './signed-addresses';
import { storePhoto } from './store-photo';

const BUCKET = 'member-photos';
const addresses = createSignedAddresses(BUCKET);

/** The photos that members have of their own in one group, by user; null when they can't be read. */
export async function seatPhotoMap(houseId: string): Promise<Map<string, SeatPhoto> | null> {
  try {
    const { data } = await supabase
      .from('member_photos')
      .select('user_id, path, color')
      .eq('house_id', houseId);
    if (!data) return null;
    const signed = await addresses.sign(data.map(({ path }) => path));
    return new Map(
      data.map(({ user_id, path, color }) => [
        user_id,
        { url: signed.get(path) ?? null, color: color ?? null },
      ]),
    );
  } catch {
    return null;
  }
}

export function applySeatPhotos<Member extends { user_id: string }>(
  members: Member[],
  photos: Map<string, SeatPhoto>,
): (Member & WithSeatPhoto)[] {
  return members.map((member) => {
    const photo = photos.get(member.user_id);
    return photo ? { ...member, seat_photo_url: photo.url, seat_photo_color: photo.color } : member;
  });
}

export async function withSeatPhotos<Member extends { user_id: string }>(
  houseId: string,
  members: Member[],
): Promise<(Member & WithSeatPhoto)[]> {
  const photos = await seatPhotoMap(houseId);
  return photos ? applySeatPhotos(members, photos) : members;
}

/** The photos that groups show of the user: whoever takes over a spot takes over the face it was given. */
export async function fetchOwnSeatPhotos(userId: string): Promise<{ groupId: string; url: string | null }[]> {
  const { data } = await supabase
    .from('member_photos')
    .select('house_id, path')
    .eq('user_id', userId)
    .throwOnError();
  const signed = await addresses.sign(data.map(({ path }) => path));
  return data.map(({ house_id, path }) => ({ groupId: house_id, url: signed.get(path) ?? null }));
}

/** Lets the user choose a photo for a member's seat; answers its address, or null when they chose none. */
export async function changeMemberPhoto(groupId: string, userId: string): Promise<string | null> {
  const image = await pickImage();
  if (!image) return null;
  const photo = base64ToArrayBuffer(await squarePhotoBase64(image));
  const path = `${groupId}/${userId}/${randomUuid()}.jpg`;
  await storePhoto(BUCKET, path, photo);

  const seat = { p_group: groupId, p_user: userId };
  const previous = await twice(() => ask('set_member_photo', { ...seat, p_path: path })).catch((error) => {
    // Without a code only the answer may have been lost, and the seat may already show the new file.
    if (provesNothingChanged(error)) removeFile(path);
    throw error;
  });
  callFunction('photo-colour', { kind: 'seat', group: groupId, user: userId }).catch(() => {});
  if (previous) removeFile(previous);
  return (await addresses.sign([path])).get(path) ?? null;
}

export async function removeMemberPhoto(groupId: string, userId: string): Promise<void> {
  const removed = await twice(() => ask('clear_member_photo', { p_group: groupId, p_user: userId }));
  if (removed) removeFile(removed);
}

function removeFile(path: string): void {
  addresses.forget(path);
  discardPhotos(BUCKET, [path]);
}

export const memberPhotoErrorMessage = (error: unknown) => failureWords(error, 'Try again in a moment.');
