import { supabase } from '@/core/backend/client';
import type { StoredExpense } from './stored-expense';

/** Null when it is not there, was deleted, or is not for this user's eyes. */
export async function fetchStoredExpense(id: string): Promise<StoredExpense | null> {
  const { data } = await supabase
    .from('expenses')
    .select('*, expense_splits(*), expense_items(*)')
    .eq('id', id)
    .is('deleted_at', null)
    .maybeSingle()
    .throwOnError();
  return data;
}
