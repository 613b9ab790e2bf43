import { useEffect, useState } from 'react';
import { createSignedAddresses } from './signed-addresses';

/** Photos of ledgers: people, proofs of payment, bills. Only those whom they concern can see them. */
const photos = createSignedAddresses('personal', { seconds: 3600, renewBeforeMs: 300_000 });

const NONE: ReadonlyMap<string, string> = new Map();

/** The addresses of photos by their path; those that are missing can't be shown, or not yet. */
export function useSignedPhotos(paths: readonly (string | null | undefined)[]): ReadonlyMap<string, string> {
  const key = [...new Set(paths.filter(Boolean))].sort().join('|');
  const [signed, setSigned] = useState(NONE);
  useEffect(() => {
    if (!key) return;
    let current = true;
    photos.sign(key.split('|')).then(
      (addresses) => current && setSigned(addresses),
      () => {},
    );
    return () => {
      current = false;
    };
  }, [key]);
  return key ? signed : NONE;
}
