import { isNoteChanged, setGroupNote } from '@/core/groups/groups';
import { showToast } from '@/ui/toasts';
import { type PendingNote, setPendingNote } from './pending-notes';

type NoteToSave = Pick<PendingNote, 'note' | 'before' | 'by'> & {
  groupId: string;
  refreshHouse: () => Promise<void>;
};

/** Saves the house's note while its card shows it already; when that fails, the card leads on from there. */
export async function saveHouseNote(save: NoteToSave): Promise<void> {
  const { groupId, note, before, by, refreshHouse } = save;
  const entry = () => ({ note, before, by, at: new Date().toISOString() });
  setPendingNote(groupId, entry());
  try {
    await setGroupNote(groupId, note, before);
    await refreshHouse();
    setPendingNote(groupId, null);
    showToast('Note saved');
  } catch (error) {
    const retry = isNoteChanged(error) ? undefined : () => void saveHouseNote(save);
    if (!retry) await refreshHouse();
    setPendingNote(groupId, { ...entry(), failed: true, retry });
  }
}
