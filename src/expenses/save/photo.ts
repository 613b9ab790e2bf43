import { pickedImageBase64 } from '@/core/photos/encode';
import { uploadReceiptPhoto } from '@/receipts/parts';
import type { ExpenseFormState } from '../form/use-expense-form';

/** Uploads the form's photo; null without one. */
export async function uploadFormPhoto({ photo, group }: ExpenseFormState) {
  const { photoUri: uri, photoBase64: base64 } = photo;
  return uri ? uploadReceiptPhoto(group.id, await pickedImageBase64({ uri, base64 })) : null;
}
