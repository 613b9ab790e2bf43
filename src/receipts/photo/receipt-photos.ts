/** Photos of receipts as groups keep them. */
import { supabase } from '@/core/backend/client';
import { base64ToArrayBuffer } from '@/core/photos/base64';
import { isNetworkError } from '@/core/problems';
import { randomUuid } from '@/platform/random';

const photos = () => supabase.storage.from('receipts');

/** Without a network the photo comes back with the path that it is to have, for an upload later. */
export type UploadOutcome =
  { path: string; offline?: undefined } | { offline: { base64: string; path: string }; error: unknown };

export async function uploadReceiptPhoto(groupId: string, base64: string): Promise<UploadOutcome> {
  const path = `${groupId}/${randomUuid()}.jpg`;
  const { error } = await photos().upload(path, base64ToArrayBuffer(base64), { contentType: 'image/jpeg' });
  if (!error) return { path };
  if (isNetworkError(error)) return { offline: { base64, path }, error };
  throw error;
}

export async function removeReceiptPhoto(path: string): Promise<void> {
  await photos().remove([path]);
}
