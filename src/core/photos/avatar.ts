import { callFunction } from '@/core/backend/call-function';
import { supabase } from '@/core/backend/client';
import { updateProfile } from '@/core/people/profiles';
import { WordedError } from '@/core/problems';
import { pickImage } from '@/platform/images';
import { base64ToArrayBuffer } from './base64';
import { squarePhotoBase64 } from './encode';
import { storePhoto } from './store-photo';

const BUCKET = 'avatars';
const UNFETCHED = 'Couldn’t fetch your photo';

/** Lets the user choose a photo of themselves; answers its address, or null when they chose none. */
export async function changeAvatar(userId: string): Promise<string | null> {
  const image = await pickImage();
  return image && store(userId, base64ToArrayBuffer(await squarePhotoBase64(image)), 'image/jpeg');
}

/** Takes over the photo of the account that the user signed in with. */
export async function copyAvatarFromUrl(userId: string, url: string): Promise<string> {
  // These addresses end in the size at which they show the photo.
  const response = await fetch(url.replace(/=s\d+(-c)?$/, '=s512-c'));
  const type = response.headers.get('content-type') ?? 'image/jpeg';
  if (!response.ok || !type.startsWith('image/')) throw new WordedError(UNFETCHED);
  return store(userId, await response.arrayBuffer(), type);
}

/** Takes the user's photo off their profile. */
export async function removeAvatar(userId: string): Promise<void> {
  await updateProfile(userId, { avatar_url: null });
  // Waited for: a photo chosen right after this goes to the same path, and must not be the one deleted.
  await supabase.storage
    .from(BUCKET)
    .remove([pathOf(userId)])
    .catch(() => {});
}

const pathOf = (userId: string) => `${userId}/avatar`;

async function store(userId: string, photo: ArrayBuffer, contentType: string): Promise<string> {
  const path = pathOf(userId);
  await storePhoto(BUCKET, path, photo, { contentType, upsert: true });
  // The file keeps its address, and phones would go on showing the photo they know.
  const address = `${supabase.storage.from(BUCKET).getPublicUrl(path).data.publicUrl}?v=${Date.now()}`;
  await updateProfile(userId, { avatar_url: address });
  callFunction('photo-colour', { kind: 'avatar' }).catch(() => {});
  return address;
}
