import { useState } from 'react';
import { setExpenseChangeMode } from '@/core/expenses/change-requests';
import { expenseChangeMode } from '@/core/expenses/change-rules';
import { type BannerProblem, bannerProblem } from '@/core/problems';
import type { ExpenseChangeMode, GroupRecord } from '@/core/records';
import { useSession } from '@/core/session/session-provider';
import { hapticSelect } from '@/platform/haptics';
import { showToast } from '@/ui/toasts';
import { expenseModeTitle } from './expense-mode-sheet';

/** Who may change others' expenses; a choice shows at once and is saved behind it. */
export function useExpenseMode(house: GroupRecord, isAdmin: boolean) {
  const { refreshHouse } = useSession();
  const [pending, setPending] = useState<ExpenseChangeMode | null>(null);
  const [failure, setFailure] = useState<BannerProblem | null>(null);
  const shown = pending ?? expenseChangeMode(house.settings);

  async function save(mode: ExpenseChangeMode): Promise<void> {
    setFailure(null);
    setPending(mode);
    try {
      await setExpenseChangeMode(house.id, mode);
      await refreshHouse();
      showToast(`Editing others’ expenses: ${expenseModeTitle(mode)}`);
    } catch (error) {
      setFailure(bannerProblem(error, 'Couldn’t change who can edit expenses.', () => void save(mode)));
    }
    setPending(null);
  }

  return {
    mode: shown,
    failure,
    chooseMode(mode: ExpenseChangeMode): void {
      if (!isAdmin || mode === shown) return;
      hapticSelect();
      void save(mode);
    },
  };
}
