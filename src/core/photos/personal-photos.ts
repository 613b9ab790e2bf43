import { randomUuid } from '@/platform/random';
import { base64ToArrayBuffer } from './base64';
import { discardPhotos } from './discard-photos';
import { AN_HOUR, createSignedAddresses, useSignedAddresses } from './signed-addresses';
import { storePhoto } from './store-photo';

/** Photos of ledgers: people, proofs of payment, bills. Only those whom they concern can see them. */
const BUCKET = 'personal';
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

export const removePersonalPhotos = (paths: readonly (string | null | undefined)[]) =>
  discardPhotos(BUCKET, paths);
