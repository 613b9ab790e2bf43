import { useEffect, useState } from 'react';
import { supabase } from '@/core/backend/client';
import { randomUuid } from '@/platform/random';
import { base64ToArrayBuffer } from './base64';
import { createSignedAddresses } from './signed-addresses';

/** Photos of ledgers: people, proofs of payment, bills. Only those whom they concern can see them. */
const BUCKET = 'personal';
const photos = () => supabase.storage.from(BUCKET);
const addresses = createSignedAddresses(BUCKET, { seconds: 3600, renewBeforeMs: 300_000 });

const NONE: ReadonlyMap<string, string> = new Map();

/** The addresses of photos by their path; those that are missing can't be shown, or not yet. */
export function useSignedPhotos(paths: readonly (string | null | undefined)[]): ReadonlyMap<string, string> {
  const key = [...new Set(paths.filter(Boolean))].sort().join('|');
  const [signed, setSigned] = useState(NONE);
  useEffect(() => {
    if (!key) return;
    let current = true;
    addresses.sign(key.split('|')).then(
      (found) => current && setSigned(found),
      () => {},
    );
    return () => {
      current = false;
    };
  }, [key]);
  return key ? signed : NONE;
}

/** Stores a JPEG under the user's own folder and answers its path, which a row then names. */
export async function uploadPersonalPhoto(ownerId: string, base64: string, prefix = ''): Promise<string> {
  const path = `${ownerId}/${prefix}${randomUuid()}.jpg`;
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
