import { supabase } from '@/core/backend/client';

const VALID_SECONDS = 86_400;
const RENEW_BEFORE_MS = 3_600_000;

/** Signed addresses of one private bucket, kept for the run and signed anew in their last hour. */
export function createSignedAddresses(bucket: string) {
  const known = new Map<string, { url: string; expiresAt: number }>();
  return {
    /** A map from path to address; paths that the backend does not sign are left out. */
    async sign(paths: string[]): Promise<Map<string, string>> {
      const now = Date.now();
      const isGood = (path: string) => (known.get(path)?.expiresAt ?? 0) - now > RENEW_BEFORE_MS;
      const distinct = [...new Set(paths)];
      const wanted = distinct.filter((path) => !isGood(path));
      if (wanted.length) {
        const { data } = await supabase.storage.from(bucket).createSignedUrls(wanted, VALID_SECONDS);
        for (const { path, signedUrl } of data ?? []) {
          if (path && signedUrl) known.set(path, { url: signedUrl, expiresAt: now + VALID_SECONDS * 1000 });
        }
      }
      return new Map(distinct.filter(isGood).map((path) => [path, known.get(path)!.url]));
    },
    forget: (path: string) => void known.delete(path),
  };
}
