import { ask } from '@/core/backend/ask';
import { supabase } from '@/core/backend/client';
import type { ExpenseRecord } from '@/core/records';
import { toDollars } from '@/money/money';
import { createSignal } from '@/platform/signal';
import { type CreateExpenseInput, createExpense } from './create-expense';
import { noteSent, sentExpenses } from './sent-expenses';

const loggedTwice = createSignal<[other: Pick<ExpenseRecord, 'id' | 'description'>]>();
/** Hears of an expense that may be the same one, by somebody else or from another phone. */
export const onLoggedTwice = loggedTwice.listen;

/** Stores an expense that has waited on the phone. Somebody may have noted time away since it was divided by days. */
export async function createWaitingExpense(input: CreateExpenseInput): Promise<void> {
  const { id, created_at } = await createExpense(input);
  await noteSent({ ...input, id });
  // Where there was no network nobody could be asked whether it is there already.
  void tellIfTwice(input, created_at);
  if (input.mode === 'prorated') await divideAnew(id, input).catch(() => {});
}

/** For an expense that was stored while nobody waited for it: it may have been there already. */
export async function tellIfTwice(
  { houseId, createdBy, amountCents, expenseDate }: CreateExpenseInput,
  storedAt: string,
) {
  // Whoever logs the same twice on one phone has read so in the form.
  const sentFromHere = (await sentExpenses(houseId, createdBy)).map(({ id }) => id);
  const { data } = await supabase
    .from('expenses')
    .select('id, description')
    .match({ house_id: houseId, expense_date: expenseDate, amount: toDollars(amountCents) })
    .not('id', 'in', `(${sentFromHere.join()})`)
    .lt('created_at', storedAt)
    .is('deleted_at', null)
    .limit(1);
  if (data?.[0]) loggedTwice.raise(data[0]);
}

async function divideAnew(id: string, { splits, createdBy }: CreateExpenseInput): Promise<void> {
  const bill = { p_expense_ids: [id] };
  const [plan] = await ask('resplit_by_days', { ...bill, p_subject: createdBy, p_dry_run: true });
  const planned = plan?.splits;
  if (!planned) return;
  const people = [...new Set([...splits.keys(), ...Object.keys(planned)])];
  const moves = people.map((person) => ({
    person,
    cents: (planned[person] ?? 0) - (splits.get(person) ?? 0),
  }));
  // Whoever was away after all: their share falls by as much as all the others' rise.
  moves.sort((a, b) => Math.abs(b.cents) - Math.abs(a.cents) || a.cents - b.cents);
  const [most] = moves;
  // A cent more or less is rounding.
  if (most && Math.abs(most.cents) > 1) await ask('resplit_by_days', { ...bill, p_subject: most.person });
}
