/** One logged change of an expense. The backend writes them; the app only reads. */
export type ExpenseHistoryRecord = {
  id: string;
  expense_id: string;
  created_at: string;
  kind: 'edit' | 'late_join' | 'delete' | 'restore';
  actor_id: string | null;
  /** Set when the actor had asked for the change and somebody agreed to it. */
  approved_by: string | null;
  /** Of an older form: its values are texts for people. */
  legacy: boolean;
  changes: HistoryChange[] | null;
  before: ExpenseSnapshot | null;
  after: ExpenseSnapshot | null;
  /** Photos that the changes name and that are gone from storage, and why. */
  photo_removed_paths: string[] | null;
  photo_removed_reason: string | null;
};

/** An expense's money just before or after a change. */
export type ExpenseSnapshot = {
  amount_cents: number;
  /** Cents by user; whoever is missing has no share. */
  splits: Record<string, number>;
  deleted: boolean;
};

/** The form of the values depends on the field. */
export type HistoryChange = {
  field: string;
  from?: unknown;
  to?: unknown;
  /** Of a receipt line: its name, price and owners. */
  item?: string;
  price_cents?: number;
  owners?: string[];
  /** Of a bill split again by days: whose absence it was, and how long. */
  subject?: string;
  away_days?: number;
  from_date?: string;
  to_date?: string;
};
