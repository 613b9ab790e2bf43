/** Photos of receipts as groups keep them. */
import { base64ToArrayBuffer } from './base64';
import { discardPhotos } from './discard-photos';
import { storePhoto } from './store-photo';

/** A photo, and where in the bucket it goes. */
export type ReceiptPhoto = { base64: string; path: string };

const BUCKET = 'receipts';

/** Also succeeds when an earlier try to the same path was stored. */
export const uploadReceiptPhoto = ({ base64, path }: ReceiptPhoto): Promise<void> =>
  storePhoto(BUCKET, path, base64ToArrayBuffer(base64));

export const removeReceiptPhoto = (path: string) => discardPhotos(BUCKET, [path]);
