import { useEffect } from 'react';
import { wasSavedAfterAll } from '@/core/backend/being-saved';
import { wasInterrupted } from '@/core/expenses/offline-queue';
import { BEING_SENT } from '@/core/expenses/send-expense';
import { showToast } from '@/ui/toasts';

/** Whoever reloads the app while something is being saved finds an empty form, and need not fill it again. */
export function useInterruptedSave(userId: string | null): void {
  useEffect(() => {
    if (!userId) return;
    const tell = (isSaved: Promise<boolean>, words: string) =>
      isSaved.then(
        (saved) => saved && showToast(words),
        () => {},
      );
    void tell(wasInterrupted(userId), BEING_SENT);
    void tell(wasSavedAfterAll(), 'It was saved after all.');
  }, [userId]);
}
