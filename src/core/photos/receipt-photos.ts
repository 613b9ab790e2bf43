/** Photos of receipts as groups keep them. */
import { supabase } from '@/core/backend/client';
import { isUploadedAlready } from '@/core/backend/lost-answers';
import { base64ToArrayBuffer } from './base64';

/** A photo, and where in the bucket it goes. */
export type ReceiptPhoto = { base64: string; path: string };

const photos = () => supabase.storage.from('receipts');

/** Also succeeds when an earlier try to the same path was stored. */
export async function uploadReceiptPhoto({ base64, path }: ReceiptPhoto): Promise<void> {
  const { error } = await photos().upload(path, base64ToArrayBuffer(base64), {
    contentType: 'image/jpeg',
    upsert: false,
  });
  if (error && !isUploadedAlready(error)) throw error;
}

export async function removeReceiptPhoto(path: string): Promise<void> {
  await photos().remove([path]);
}
