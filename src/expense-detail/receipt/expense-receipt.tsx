/*
 * Loads the expense named in the route, finds its group, and turns both into the pair of models
 * that the print screen shows and shares. The models stay null until the expense and the group are
 * both there. When the print screen is done, the expense's page takes this one's place.
 */
import { router, useLocalSearchParams } from 'expo-router';
import { useMemo } from 'react';
import { recordId } from '@/core/backend/record-id';
import { sentExpenseKey } from '@/core/data/focus-cache';
import { useFocusData } from '@/core/data/use-focus-data';
import type { ExpenseRecord } from '@/core/records';
import { useSession } from '@/core/session/session-provider';
import { fetchExpense } from '../expense-data';
import { expensePeople } from '../people';
import { useExpenseGroup } from '../use-expense-group';
import { ReceiptPrintScreen } from './print-screen';
import { buildReceipt, type ReceiptPair } from './receipt-model';

type Params = { id?: string; group?: string; added?: string; told?: string };

/** The receipt of an expense that has just been saved, on the way to its page. */
export function ExpenseReceipt() {
  const params = useLocalSearchParams<Params>();
  const id = recordId(params.id);
  const me = useSession().session?.user.id ?? null;
  const { data: expense, loading } = useFocusData<ExpenseRecord | null>(
    async () => (id ? fetchExpense(id) : null),
    [id],
    { cacheKey: id && sentExpenseKey(id), minRefetchMs: 0 },
  );
  const { group, members, isTrip, loading: groupLoading } = useExpenseGroup(expense);

  const models = useMemo((): ReceiptPair | null => {
    if (!expense || !group) return null;
    const naming = {
      groupType: group.type,
      nameOf: expensePeople(members, me, group.type === 'trip').firstNameOf,
    };
    // Leaving out `me` is what puts the viewer's own name on the shared copy.
    return {
      screen: buildReceipt(expense, { ...naming, me }),
      share: buildReceipt(expense, { ...naming, capped: true }),
    };
  }, [expense, group, members, me]);

  // Without an id the loader yields null, so this turns true once loading ends.
  const missing = !loading && !expense;
  return (
    <ReceiptPrintScreen
      models={models}
      currency={group?.currency || 'AUD'}
      trip={isTrip}
      failed={missing || (expense !== null && !groupLoading && !group)}
      onDone={() => {
        // The other params travel on to the page, and `replace` keeps the receipt out of the
        // history.
        const { id = '', ...rest } = params;
        router.replace({ pathname: '/expense-view/[id]', params: { id, ...rest } });
      }}
    />
  );
}
