import { supabase } from '@/core/backend/client';
import { isUploadedAlready } from '@/core/backend/lost-answers';
import { base64ToArrayBuffer } from '@/core/photos/base64';
import { keepFile, readKeptFile, removeKeptFile } from '@/platform/kept-files';

/** Receipt photos of queued expenses. */
export type PhotoStore = {
  /** From a file on the phone to a path of the bucket "receipts". */
  upload(localUri: string, path: string): Promise<void>;
  remove(localUri: string): Promise<void>;
};

/** Writes a receipt photo that could not be uploaded to the phone; answers its file. */
export const keepPhotoOffline = (base64: string, expenseId: string): Promise<string> =>
  keepFile('offline-receipts', `${expenseId}.jpg`, base64);

export const offlinePhotos: PhotoStore = {
  async upload(localUri, path) {
    const photo = base64ToArrayBuffer(await readKeptFile(localUri));
    const { error } = await supabase.storage
      .from('receipts')
      .upload(path, photo, { contentType: 'image/jpeg', upsert: false });
    if (error && !isUploadedAlready(error)) throw error;
  },
  remove: removeKeptFile,
};
