import { uploadReceiptPhoto } from '@/core/photos/receipt-photos';
import { keepFile, readKeptFile, removeKeptFile } from '@/platform/kept-files';

/** Receipt photos of queued expenses. */
type PhotoStore = {
  /** From a file on the phone to a path of the bucket "receipts"; false when the file is gone. */
  upload(localUri: string, path: string): Promise<boolean>;
  remove(localUri: string): Promise<void>;
};

/** Writes the receipt photo of an expense that is not stored yet to the phone; answers its file. */
export const keepPhotoOffline = (base64: string, expenseId: string): Promise<string> =>
  keepFile('offline-receipts', `${expenseId}.jpg`, base64);

export const offlinePhotos: PhotoStore = {
  async upload(localUri, path) {
    const base64 = await readKeptFile(localUri);
    if (base64 !== null) await uploadReceiptPhoto({ base64, path });
    return base64 !== null;
  },
  remove: removeKeptFile,
};
