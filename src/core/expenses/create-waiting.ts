import { ask } from '@/core/backend/ask';
import { type CreateExpenseInput, createExpense } from './create-expense';
import { noteSent } from './sent-expenses';

/** Stores an expense that has waited on the phone. Somebody may have noted time away since it was divided by days. */
export async function createWaitingExpense(input: CreateExpenseInput): Promise<void> {
  const { id } = await createExpense(input);
  await noteSent({ ...input, id });
  if (input.mode === 'prorated') await divideAnew(id, input).catch(() => {});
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
