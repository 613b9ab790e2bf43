import { pickedImageBase64 } from '@/core/photos/encode';
import type { ReceiptPhoto } from '@/core/photos/receipt-photos';
import { randomUuid } from '@/platform/random';
import type { ExpenseFormState } from '../form/use-expense-form';

/** The form's photo as it is to be stored; null without one. */
export async function photoOf({ photo, group }: ExpenseFormState): Promise<ReceiptPhoto | null> {
  const { photoUri: uri, photoBase64 } = photo;
  if (!uri) return null;
  const base64 = await pickedImageBase64({ uri, base64: photoBase64 });
  return { base64, path: `${group.id}/${randomUuid()}.jpg` };
}
