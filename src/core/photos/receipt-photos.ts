/** Photos of receipts as groups keep them. */
import { supabase } from '@/core/backend/client';
import { base64ToArrayBuffer } from './base64';
import { storePhoto } from './store-photo';

/** A photo, and where in the bucket it goes. */
export type ReceiptPhoto = { base64: string; path: string };

const BUCKET = 'receipts';

/** Also succeeds when an earlier try to the same path was stored. */
export const uploadReceiptPhoto = ({ base64, path }: ReceiptPhoto): Promise<void> =>
  storePhoto(BUCKET, path, base64ToArrayBuffer(base64));

export async function removeReceiptPhoto(path: string): Promise<void> {
  await supabase.storage.from(BUCKET).remove([path]);
}
