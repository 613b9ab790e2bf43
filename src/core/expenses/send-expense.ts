import { type ReceiptPhoto, removeReceiptPhoto, uploadReceiptPhoto } from '@/core/photos/receipt-photos';
import { provesNothingChanged } from '@/core/problems';
import type { ExpenseRecord } from '@/core/records';
import { canBeSentLater } from './can-be-sent-later';
import { type CreateExpenseInput, createExpense } from './create-expense';
import { keepPhotoOffline } from './offline-photos';
import { discardPending, enqueueExpense, notePhotoUploaded, withoutQueue } from './offline-queue';
import { newPendingId } from './queue-items';
import { noteSent } from './sent-expenses';

export const SAVED_OFFLINE = 'Saved offline · syncs when you’re online';

/** The expense was not even tried. */
export class PhotoProblem extends Error {}

/** Nothing was sent. The code makes it a refusal, which leaves open what an earlier try has stored. */
export class NotWanted extends Error {
  readonly code = 'WE000';
}

/**
 * Stores a new expense with its photo, unless `isWanted` says no. Meanwhile both are kept on the phone, so that a reload
 * does not lose them. Answers null when the backend can't be reached: then they wait there.
 */
export function sendExpense(
  input: CreateExpenseInput & { id: string },
  photo: ReceiptPhoto | null,
  isWanted = async () => true,
): Promise<ExpenseRecord | null> {
  const item = newPendingId();
  const keep = async () => {
    const localUri = photo && (await keepPhotoOffline(photo.base64, input.id));
    await enqueueExpense(input, item, photo && localUri ? { localUri, path: photo.path } : undefined);
  };
  return withoutQueue(item, async () => {
    // Without room on the phone it can be sent all the same.
    const isKept = await keep().then(
      () => true,
      () => false,
    );
    if (!(await isWanted())) {
      await discardPending(item).catch(() => {});
      throw new NotWanted();
    }
    let photoIsUp = !photo;
    try {
      if (photo) {
        await uploadReceiptPhoto(photo);
        photoIsUp = true;
        await notePhotoUploaded(item).catch(() => {});
      }
      const expense = await createExpense(input);
      await noteSent(input);
      await discardPending(item).catch(() => {});
      return expense;
    } catch (error) {
      if (canBeSentLater(error)) {
        if (!isKept) await keep();
        return null;
      }
      await discardPending(item).catch(() => {});
      if (!photoIsUp) throw new PhotoProblem('', { cause: error });
      if (photo && provesNothingChanged(error)) removeReceiptPhoto(photo.path);
      throw error;
    }
  });
}
