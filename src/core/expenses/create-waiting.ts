import { ask } from '@/core/backend/ask';
import { type CreateExpenseInput, createExpense } from './create-expense';

/** Stores an expense that has waited on the phone. Somebody may have noted time away since it was divided by days. */
export async function createWaitingExpense(input: CreateExpenseInput): Promise<void> {
  const { id } = await createExpense(input);
  if (input.mode === 'prorated') await divideAnew(id, input).catch(() => {});
}

async function divideAnew(id: string, { splits, createdBy }: CreateExpenseInput): Promise<void> {
  const args = { p_expense_ids: [id], p_subject: createdBy };
  const plans = await ask<{ splits: Record<string, number> }[]>('resplit_by_days', {
    ...args,
    p_dry_run: true,
  });
  // A cent more or less is rounding.
  const moved = plans.some((plan) =>
    [...splits.keys(), ...Object.keys(plan.splits)].some(
      (person) => Math.abs((splits.get(person) ?? 0) - (plan.splits[person] ?? 0)) > 1,
    ),
  );
  if (moved) await ask('resplit_by_days', args);
}
