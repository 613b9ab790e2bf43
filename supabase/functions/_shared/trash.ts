/*
 * Takes a batch of at most 200 files from the database and removes them from storage, one bucket
 * after the other. A bucket is reported as done only after its removal worked; an error stops the
 * run before that.
 */
import { ask, backend } from './backend.ts';

const BATCH = 200;

/** Removes the files that no row names any more. */
export async function emptyTrash(): Promise<void> {
  const files = await ask<{ bucket: string; path: string }[]>('svc_trash_batch', { p_limit: BATCH });
  for (const bucket of new Set(files.map((file) => file.bucket))) {
    const paths = files.filter((file) => file.bucket === bucket).map((file) => file.path);
    const { error } = await backend.storage.from(bucket).remove(paths);
    if (error) throw error;
    await ask('svc_trash_done', { p_bucket: bucket, p_paths: paths });
  }
}
