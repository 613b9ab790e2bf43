import { useEffect, useState } from 'react';
import { supabase } from '@/core/backend/client';
import { fourTimes } from '@/core/backend/twice';
import { onDataChanged } from '@/core/data/data-changed';

type Validity = { seconds: number; renewBeforeMs: number };
const A_DAY: Validity = { seconds: 86_400, renewBeforeMs: 3_600_000 };
export const AN_HOUR: Validity = { seconds: 3600, renewBeforeMs: 300_000 };

type Addresses = ReadonlyMap<string, string>;
const NONE: Addresses = new Map();

/** Signed addresses of one private bucket, kept for the run and signed anew shortly before they end. */
export function createSignedAddresses(bucket: string, { seconds, renewBeforeMs }: Validity = A_DAY) {
  const known = new Map<string, { url: string; expiresAt: number }>();
  return {
    /** A map from path to address; paths that the backend does not sign are left out. */
    async sign(paths: string[]): Promise<Map<string, string>> {
      const now = Date.now();
      const isGood = (path: string) => (known.get(path)?.expiresAt ?? 0) - now > renewBeforeMs;
      const distinct = [...new Set(paths)];
      const wanted = distinct.filter((path) => !isGood(path));
      if (wanted.length) {
        const signed = await fourTimes(async () => {
          const { data, error } = await supabase.storage.from(bucket).createSignedUrls(wanted, seconds);
          if (error) throw error;
          return data;
        }).catch(() => []);
        for (const { path, signedUrl } of signed) {
          if (path && signedUrl) known.set(path, { url: signedUrl, expiresAt: now + seconds * 1000 });
        }
      }
      return new Map(distinct.filter(isGood).map((path) => [path, known.get(path)!.url]));
    },
    forget: (path: string) => void known.delete(path),
  };
}

/**
 * The addresses of photos by their path; those that are missing can't be shown, or not yet. A page that has stayed open
 * gets new ones when the app comes back to it.
 */
export function useSignedAddresses(
  sign: (paths: string[]) => Promise<Addresses>,
  paths: readonly (string | null | undefined)[],
): Addresses {
  const key = [...new Set(paths.filter(Boolean))].sort().join('|');
  const [signed, setSigned] = useState(NONE);
  useEffect(() => {
    if (!key) return;
    let current = true;
    const look = () =>
      void sign(key.split('|')).then(
        (found) => current && setSigned((shown) => (isSame(shown, found) ? shown : found)),
        () => {},
      );
    look();
    const stop = onDataChanged(look);
    return () => {
      current = false;
      stop();
    };
  }, [sign, key]);
  return key ? signed : NONE;
}

const isSame = (one: Addresses, other: Addresses) =>
  one.size === other.size && [...one].every(([path, url]) => other.get(path) === url);
