import { formatCents } from '@/money/money';
import { showToast } from '@/ui/toasts';

type Hold = { owedCents: number; photoFailed: boolean };

/** What is still to be said of new splits once their receipts have gone. */
const held = new Map<string, Hold>();

export const PHOTO_NOT_ATTACHED = 'Split saved · the photo didn’t attach. Add it again from Edit.';

/** Keeps the news of a saved split back while its receipt shows. */
export const holdSplitSaved = (splitId: string, { owedCents }: Pick<Hold, 'owedCents'>) =>
  void held.set(splitId, { owedCents, photoFailed: false });

export function splitPhotoFailed(splitId: string): void {
  const hold = held.get(splitId);
  if (hold) hold.photoFailed = true;
  else showToast(PHOTO_NOT_ATTACHED);
}

/** The receipt has gone. */
export function releaseSplitSaved(splitId: string): void {
  const hold = held.get(splitId);
  if (!hold) return;
  held.delete(splitId);
  const owed = `Split saved · ${formatCents(hold.owedCents)} owed to you`;
  showToast(hold.photoFailed ? PHOTO_NOT_ATTACHED : owed);
}
