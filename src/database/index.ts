/** The backend as its client knows it: tables and functions as the migrations make them, and what their JSON holds. */
import type { Functions, Tables } from './tables';

export type Database = {
  public: { Tables: Tables<Shapes>; Views: Record<never, never>; Functions: Functions<Tables<Shapes>> };
};

export type TableName = keyof Database['public']['Tables'];

/** A row as the backend answers it. Money columns hold currency units with two decimals. */
export type Row<Name extends TableName> = Database['public']['Tables'][Name]['Row'];

/** A new row: what the backend fills in may be left out. */
export type NewRow<Name extends TableName> = Database['public']['Tables'][Name]['Insert'];

/** What JSON columns hold. */
type Shapes = {
  'expense_edits.asked': object;
  'expense_edits.changes': HistoryChange[];
  'expense_edits.proposal': ExpenseProposal;
  'expense_edits.seen': object;
  'expense_history.after': ExpenseSnapshot;
  'expense_history.before': ExpenseSnapshot;
  'expense_history.changes': HistoryChange[];
  'expense_resplits.new_days': DaysHome;
  'expense_resplits.new_splits': CentsByPerson;
  'expense_resplits.old_days': DaysHome;
  'expense_resplits.old_splits': CentsByPerson;
  'expenses.split_days': DaysHome;
  'expenses.split_weights': Record<string, number>;
  'house_members.notification_prefs': Record<string, boolean>;
  'houses.features': Record<string, boolean>;
  'houses.settings': GroupSettings;
  'personal_unlinks.history': UnlinkHistoryEntry[];
  /** Each person's days, 0 for Monday to 6 for Sunday. */
  'rosters.weekday_assignments': Record<string, number[]>;
  'scan_reports.corrected': object;
  'scan_reports.lines': readonly object[];
  'scan_reports.scanned': object;
};

type CentsByPerson = Record<string, number>;

/** Who may change an expense: its owners alone, anyone, or anyone after asking. */
export type ExpenseChangeMode = 'ask' | 'anyone' | 'owners';

export type GroupSettings = {
  expense_changes?: ExpenseChangeMode;
  start_date?: string | null;
  end_date?: string | null;
  destination?: string | null;
  cover?: string | null;
  ended_at?: string | null;
  members_can_invite?: boolean;
  expense_alert_cents?: number | null;
};

/** What a bill split by days at home was split by. */
export type DaysHome = { period_days: number; home: Record<string, number> };

/** An expense's money just before or after a change. */
export type ExpenseSnapshot = {
  amount_cents: number;
  /** Whoever is missing has no share. */
  splits: CentsByPerson;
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

/** What would change of an expense, as the backend applies it. */
export type ExpenseChange = {
  patch: Partial<
    Pick<
      Row<'expenses'>,
      | 'description'
      | 'paid_by'
      | 'expense_date'
      | 'purchased_at'
      | 'category'
      | 'amount'
      | 'split_mode'
      | 'split_weights'
      | 'receipt_path'
    >
  >;
  /** All shares anew, in currency units, without those of nothing. */
  splits?: { user_id: string; amount: number }[];
  /** All lines anew; those that stay keep their id. */
  items?: (Omit<Row<'expense_items'>, 'id' | 'expense_id' | 'position' | 'house_id'> & { id?: string })[];
  /** What the user saw of the expense's money; once that has changed, nobody applies the change unasked. */
  base?: {
    amount_cents: number;
    paid_by: string;
    split_mode: Row<'expenses'>['split_mode'];
    splits: CentsByPerson;
    /** By their ids: all lines are sent anew, and others may have typed some that leave the shares alone. */
    lines: Record<string, [name: string, price: number, owners: string[] | null]>;
  };
};
export type ExpenseProposal = ExpenseChange | { delete: true };

/** An entry of a shared ledger as it stood when the ledger was unlinked. */
export type UnlinkHistoryEntry = Pick<
  Row<'personal_entries'>,
  'owner_id' | 'kind' | 'amount' | 'occurred_on' | 'note'
> & {
  /** The bill that made the entry. */
  split: string | null;
};
