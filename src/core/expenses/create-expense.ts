import { ask } from '@/core/backend/ask';
import { supabase } from '@/core/backend/client';
import { isStoredAlready } from '@/core/backend/lost-answers';
import { twice } from '@/core/backend/twice';
import { dataChanged } from '@/core/data/data-changed';
import { notifyHouse } from '@/core/push/notify';
import type { ExpenseItemRecord, ExpenseRecord } from '@/core/records';
import { track } from '@/core/statistics/usage-statistics';
import { toDollars } from '@/money/money';
import type { SplitMode } from '@/money/records';
import { shareRows } from '@/money/split';

/** One receipt line as the expense form has it; prices are in currency units. */
type ExpenseItemInput = {
  name: string;
  price: number;
  /** The line belongs to some members only: its owners. */
  is_personal: boolean;
  personal_user_ids?: string[] | null;
  /** A single owner, where there is no list. */
  personal_user_id?: string | null;
  source?: ExpenseItemRecord['source'];
  quantity?: number | null;
  unit_price?: number | null;
  unit?: ExpenseItemRecord['unit'];
  /** How many units each owner takes, in the order of the owners. */
  owner_units?: number[] | null;
};

/** A new expense. Saved again with the same id it is recognised, so a lost answer never doubles it. */
export type CreateExpenseInput = {
  id?: string;
  houseId: string;
  payerId: string;
  /** The signed-in user. */
  createdBy: string;
  description: string;
  vendor?: string | null;
  amountCents: number;
  /** In which the user typed the amount; the backend refuses another one than the group's. */
  currency?: string;
  /** Where it goes, for whoever reads on the phone that it could not. */
  groupName?: string;
  expenseDate: string;
  purchasedAt?: string | null;
  /** The time that a bill split by days at home is for. */
  servicePeriodStart?: string | null;
  servicePeriodEnd?: string | null;
  mode: SplitMode;
  /** Of a receipt those who share what no line covers, with one each. */
  splitWeights?: Record<string, number> | null;
  /** Each member's share in cents; together they are the amount. */
  splits: Map<string, number>;
  items?: ExpenseItemInput[];
  /** In the bucket "receipts". */
  receiptPath?: string | null;
  receiptHash?: string | null;
  category?: string | null;
  /** Tell the group. */
  notify: boolean;
  stats?: { context?: 'house' | 'trip'; kind?: 'manual' | 'receipt' };
  /** Store everything in one step. */
  atomic?: boolean;
};

/** A version 4 UUID from an ordinary random source, for inputs that come without one. */
export function newExpenseId(random: () => number = Math.random): string {
  const variant = '89ab'[Math.floor(random() * 4)]!;
  return 'xxxxxxxx-xxxx-4xxx-Vxxx-xxxxxxxxxxxx'.replace(/[xV]/g, (place) =>
    place === 'V' ? variant : Math.floor(random() * 16).toString(16),
  );
}

/** Stores an expense and tells the group, the other screens and the statistics of it. */
export async function createExpense(input: CreateExpenseInput): Promise<ExpenseRecord> {
  const expense = await (input.atomic ? createAtOnce(input) : createInSteps(input));
  afterCreate(input, expense);
  return expense;
}

function createAtOnce(input: CreateExpenseInput): Promise<ExpenseRecord> {
  const expense = createExpenseArgs({ ...input, id: input.id ?? newExpenseId() });
  return twice(() => ask('create_expense', expense));
}

/** What the backend function `create_expense` takes. */
const createExpenseArgs = (input: CreateExpenseInput & { id: string }) => ({
  p_id: input.id,
  p_house: input.houseId,
  p_fields: {
    ...fieldsOf(input),
    split_weights: input.splitWeights ?? null,
    ...(input.currency && { currency: input.currency }),
  },
  p_splits: shareRows(input.splits),
  p_items: (input.items ?? []).map((item) => ({ ...lineOf(item), ...unitsOf(item) })),
});

const fieldsOf = (input: CreateExpenseInput) => ({
  paid_by: input.payerId,
  description: input.description,
  vendor: input.vendor ?? null,
  amount: toDollars(input.amountCents),
  expense_date: input.expenseDate,
  purchased_at: input.purchasedAt ?? null,
  receipt_hash: input.receiptHash ?? null,
  service_period_start: input.servicePeriodStart ?? null,
  service_period_end: input.servicePeriodEnd ?? null,
  split_mode: input.mode,
  receipt_path: input.receiptPath ?? null,
  category: input.category ?? null,
});

function ownersOf({ personal_user_ids, personal_user_id }: ExpenseItemInput): string[] {
  return personal_user_ids ?? (personal_user_id ? [personal_user_id] : []);
}

function lineOf(item: ExpenseItemInput) {
  const owners = ownersOf(item);
  return {
    name: item.name,
    price: item.price,
    is_personal: item.is_personal,
    personal_user_id: owners[0] ?? null,
    personal_user_ids: owners.length ? owners : null,
    source: item.source ?? 'scan',
  };
}

const unitsOf = (item: ExpenseItemInput) => ({
  quantity: item.quantity ?? null,
  unit_price: item.unit_price ?? null,
  unit: item.unit ?? null,
  owner_units: item.is_personal && ownersOf(item).length ? (item.owner_units ?? null) : null,
});

/** Three inserts. Repeated with the same id it adds what an earlier attempt did not get to. */
async function createInSteps(input: CreateExpenseInput): Promise<ExpenseRecord> {
  const inserted = await supabase
    .from('expenses')
    .insert({
      ...(input.id ? { id: input.id } : {}),
      ...fieldsOf(input),
      ...(input.splitWeights ? { split_weights: input.splitWeights } : {}),
      house_id: input.houseId,
      created_by: input.createdBy,
    })
    .select()
    .single();
  const replayed = inserted.error !== null;
  const expense = inserted.error ? await readStored(input.id, inserted.error) : inserted.data;

  const expense_id = expense.id;
  const isMissing = async (table: 'expense_splits' | 'expense_items', rows: object[]) =>
    rows.length > 0 && !(replayed && (await hasRows(table, expense_id)));
  const splits = shareRows(input.splits).map((row) => ({ expense_id, ...row }));
  if (await isMissing('expense_splits', splits)) {
    await supabase.from('expense_splits').insert(splits).throwOnError();
  }
  const items = (input.items ?? []).map((item) => ({
    expense_id,
    ...lineOf(item),
    ...(item.quantity == null ? {} : unitsOf(item)),
  }));
  if (await isMissing('expense_items', items)) {
    await supabase.from('expense_items').insert(items).throwOnError();
  }
  return expense;
}

/** The expense that an earlier attempt has stored; any other failure of the insert is thrown. */
async function readStored(id: string | undefined, failure: { code: string }): Promise<ExpenseRecord> {
  if (!id || !isStoredAlready(failure)) throw failure;
  const { data } = await supabase.from('expenses').select('*').eq('id', id).maybeSingle().throwOnError();
  if (!data) throw failure;
  return data;
}

async function hasRows(table: 'expense_splits' | 'expense_items', expenseId: string): Promise<boolean> {
  const { data } = await supabase
    .from(table)
    .select('expense_id')
    .eq('expense_id', expenseId)
    .limit(1)
    .throwOnError();
  return data.length > 0;
}

function afterCreate(
  { notify, stats, mode, houseId, items }: CreateExpenseInput,
  { id }: ExpenseRecord,
): void {
  if (notify) notifyHouse({ event: 'expense.created', id });
  const context = stats?.context ?? 'house';
  track('expense_added', {
    kind: stats?.kind ?? 'manual',
    split: mode,
    context,
    [context === 'trip' ? 'trip_id' : 'house_id']: houseId,
    items: items?.length ?? 0,
  });
  dataChanged();
}
