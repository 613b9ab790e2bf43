import { setGroupNote } from '@/core/groups/groups';
import { showToast } from '@/ui/interaction/toasts';
import { setPendingNote } from './pending-notes';

type NoteToSave = { groupId: string; note: string; by: string; refreshHouse: () => Promise<void> };

/** Saves the house's note while its card shows it already; when that fails, the card offers to try again. */
export async function saveHouseNote(save: NoteToSave): Promise<void> {
  const { groupId, note, by, refreshHouse } = save;
  const entry = () => ({ note, by, at: new Date().toISOString() });
  setPendingNote(groupId, entry());
  try {
    await setGroupNote(groupId, note);
    await refreshHouse();
    setPendingNote(groupId, null);
    showToast('Note saved');
  } catch {
    setPendingNote(groupId, { ...entry(), failed: true, retry: () => void saveHouseNote(save) });
  }
}
