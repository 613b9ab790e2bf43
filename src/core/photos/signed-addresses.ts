import { supabase } from '@/core/backend/client';

type Validity = { seconds: number; renewBeforeMs: number };
const A_DAY: Validity = { seconds: 86_400, renewBeforeMs: 3_600_000 };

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
        const { data } = await supabase.storage.from(bucket).createSignedUrls(wanted, seconds);
        for (const { path, signedUrl } of data ?? []) {
          if (path && signedUrl) known.set(path, { url: signedUrl, expiresAt: now + seconds * 1000 });
        }
      }
      return new Map(distinct.filter(isGood).map((path) => [path, known.get(path)!.url]));
    },
    forget: (path: string) => void known.delete(path),
  };
}
