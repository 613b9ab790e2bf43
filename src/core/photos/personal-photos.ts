import { supabase } from '@/core/backend/client';
import { randomUuid } from '@/platform/random';
import { base64ToArrayBuffer } from './base64';
import { AN_HOUR, createSignedAddresses, useSignedAddresses } from './signed-addresses';
import { storePhoto } from './store-photo';

/** Photos of ledgers: people, proofs of payment, bills. Only those whom they concern can see them. */
const BUCKET = 'personal';
const photos = () => supabase.storage.from(BUCKET);
const { sign } = createSignedAddresses(BUCKET, AN_HOUR);

/** The addresses of photos by their path. */
export const useSignedPhotos = (paths: readonly (string | null | undefined)[]) =>
  useSignedAddresses(sign, paths);

/** Stores a JPEG under the user's own folder and answers its path, which a row then names. */
export async function uploadPersonalPhoto(ownerId: string, base64: string, prefix = ''): Promise<string> {
  const path = `${ownerId}/${prefix}${randomUuid()}.jpg`;
  await storePhoto(BUCKET, path, base64ToArrayBuffer(base64));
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
