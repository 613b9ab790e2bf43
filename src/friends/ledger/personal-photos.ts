import { supabase } from '@/core/backend/client';
import { base64ToArrayBuffer } from '@/core/photos/base64';
import { randomUuid } from '@/platform/random';

/** Pictures of people and proofs of payment: only those whom they concern can see them. */
const photos = () => supabase.storage.from('personal');

/** Stores a JPEG under the user's own folder and answers its path, which a row then names. */
export async function uploadPersonalPhoto(ownerId: string, base64: string): Promise<string> {
  const path = `${ownerId}/${randomUuid()}.jpg`;
  const { error } = await photos().upload(path, base64ToArrayBuffer(base64), { contentType: 'image/jpeg' });
  if (error) throw error;
  return path;
}

/** For files that no row names any more. Nobody waits for it. */
export function removePersonalPhotos(paths: readonly (string | null | undefined)[]): void {
  const gone = paths.filter((path) => path != null);
  if (!gone.length) return;
  photos()
    .remove(gone)
    .catch(() => {});
}
