import { useEffect } from 'react';
import { wasInterrupted } from '@/core/expenses/offline-queue';
import { SAVED_OFFLINE } from '@/core/expenses/send-expense';
import { showToast } from '@/ui/toasts';

/** Whoever reloads the app while an expense is being sent finds an empty form, and need not log it again. */
export function useInterruptedExpense(userId: string | null): void {
  useEffect(() => {
    if (!userId) return;
    wasInterrupted(userId).then(
      (interrupted) => interrupted && showToast(SAVED_OFFLINE),
      () => {},
    );
  }, [userId]);
}
