import { supabase } from '@/core/backend/client';

/** For files that no row names any more. Nobody waits for it, and what fails is left to the backend's own clearing up. */
export function discardPhotos(bucket: string, paths: readonly (string | null | undefined)[]): void {
  const unneeded = paths.filter((path) => path != null);
  if (!unneeded.length) return;
  supabase.storage
    .from(bucket)
    .remove(unneeded)
    .catch(() => {});
}
