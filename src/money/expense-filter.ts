import { type CategoryRow, categoryInfo, HOUSE_CATEGORIES } from './categories';
import type { ExpenseRecord, MembershipRow } from './records';
import { SPLIT_MODES } from './split-modes';
import { plural } from './text';

/** An empty list places no condition. */
export type ExpenseFilter = {
  /** One of them paid or has a share. */
  people: readonly string[];
  payers: readonly string[];
  categories: readonly string[];
  splits: readonly string[];
  /** All of them share, in expenses split between some people. */
  splitPeople: readonly string[];
};

export const EMPTY_FILTER: ExpenseFilter = {
  people: [],
  payers: [],
  categories: [],
  splits: [],
  splitPeople: [],
};

/** A filter kept from before people could be chosen has no list of them. */
type GivenFilter = Omit<ExpenseFilter, 'people'> & { people?: readonly string[] };
type FilteredExpense = Pick<
  ExpenseRecord,
  'paid_by' | 'category' | 'split_mode' | 'settlement_id' | 'expense_splits'
>;
type Expenses = readonly FilteredExpense[];
type Members = readonly MembershipRow[];

export function isFilterEmpty(filter: GivenFilter): boolean {
  const { people = [], payers, categories, splits, splitPeople } = filter;
  return [people, payers, categories, splits, splitPeople].every((list) => list.length === 0);
}

/** Expenses are read against the house's categories, so a trip's count as "other". */
function categoryKeyOf(expense: Pick<ExpenseRecord, 'category'>): CategoryRow['key'] {
  return categoryInfo(expense.category, 'house').key;
}

export function matchesFilter(expense: FilteredExpense, filter: GivenFilter): boolean {
  const { people = [], payers, categories, splits, splitPeople } = filter;
  const shares = (person: string) => sharersOf(expense).includes(person);
  const allows = (list: readonly string[], value: string) => list.length === 0 || list.includes(value);
  return (
    (allows(people, expense.paid_by) || people.some(shares)) &&
    allows(payers, expense.paid_by) &&
    allows(categories, categoryKeyOf(expense)) &&
    allows(splits, expense.split_mode) &&
    (expense.split_mode !== 'selected' || splitPeople.every(shares))
  );
}

/** How many open expenses pass. */
function countShown(expenses: Expenses, filter: GivenFilter): number {
  return expenses.filter((expense) => !expense.settlement_id && matchesFilter(expense, filter)).length;
}

export function toggleIn<Value>(list: readonly Value[], value: Value): Value[] {
  return list.includes(value) ? list.filter((other) => other !== value) : [...list, value];
}

/** Turning "Some people" off also forgets which people. */
export function toggleSplit<Filter extends GivenFilter>(filter: Filter, mode: string): Filter {
  const splits = toggleIn(filter.splits, mode);
  return { ...filter, splits, splitPeople: splits.includes('selected') ? filter.splitPeople : [] };
}

type FilterOptions = { payers: string[]; categories: string[]; splits: string[] };

/** What the filter screen offers for the loaded expenses; every current member is a possible payer. */
export function filterOptions(expenses: Expenses, members: Members): FilterOptions {
  const payers = new Set(expenses.map((expense) => expense.paid_by));
  const categories = new Set<string>(expenses.map(categoryKeyOf));
  const modes = new Set<string>(expenses.map((expense) => expense.split_mode));
  return {
    payers: membersFirst(members, payers, true),
    categories: CATEGORY_ORDER.filter((key) => categories.has(key)),
    splits: SPLIT_ORDER.filter((mode) => modes.has(mode)),
  };
}

/** Keeps what is chosen on offer, also when no loaded expense has it any more. */
export function withSelected(options: FilterOptions, filter: GivenFilter): FilterOptions {
  return {
    payers: union(options.payers, filter.payers),
    categories: orderedUnion(options.categories, filter.categories, CATEGORY_ORDER),
    splits: orderedUnion(options.splits, filter.splits, SPLIT_ORDER),
  };
}

/** Me first, then current members, former ones with a part in an expense, and everybody else who has one. */
export function peopleOptions(
  expenses: Expenses,
  members: Members,
  filter: GivenFilter,
  me: string | null | undefined,
): string[] {
  const involved = new Set(expenses.flatMap((expense) => [expense.paid_by, ...sharersOf(expense)]));
  const listed = membersFirst(members, involved, true);
  const meFirst = me && listed.includes(me) ? [me] : [];
  return union(meFirst, listed, filter.people ?? []);
}

/** Whoever shares an expense that is split between some people. */
export function splitPeopleOptions(expenses: Expenses, members: Members): string[] {
  const sharers = expenses.filter((expense) => expense.split_mode === 'selected').flatMap(sharersOf);
  return membersFirst(members, new Set(sharers), false);
}

/** The text of the button that shows the filtered feed. */
export function showLabel(expenses: Expenses, filter: GivenFilter): string {
  const open = countShown(expenses, filter);
  if (open > 0) return `Show ${plural(open, 'expense')}`;
  const settled = expenses.filter(
    (expense) => expense.settlement_id && matchesFilter(expense, filter),
  ).length;
  return settled > 0 ? `Show ${settled} settled` : 'No matches';
}

export type FeedEmptyState = 'nothing-logged' | 'all-settled' | 'no-matches';

/** What stands in the place of expenses; `narrowed` by a search or filter, a settled match is one too. */
export function feedEmptyState(feed: {
  all: number;
  open: number;
  shown: number;
  narrowed: boolean;
}): FeedEmptyState | null {
  if (feed.all === 0) return 'nothing-logged';
  if (feed.narrowed) return feed.shown === 0 ? 'no-matches' : null;
  return feed.open === 0 ? 'all-settled' : null;
}

const CATEGORY_ORDER: readonly string[] = HOUSE_CATEGORIES.map((category) => category.key);
const SPLIT_ORDER: readonly string[] = Object.keys(SPLIT_MODES);

function sharersOf(expense: FilteredExpense): string[] {
  return (expense.expense_splits ?? []).filter((split) => split.amount > 0).map((split) => split.user_id);
}

/** `ids` with current members first, then former ones; all current members are added when asked for. */
function membersFirst(members: Members, ids: ReadonlySet<string>, addCurrent: boolean): string[] {
  const listed = (member: MembershipRow) => ids.has(member.user_id);
  const current = members.filter((member) => !member.left_at && (addCurrent || listed(member)));
  const former = members.filter((member) => member.left_at && listed(member));
  return union(
    [...current, ...former].map((member) => member.user_id),
    [...ids],
  );
}

function union(...lists: (readonly string[])[]): string[] {
  return [...new Set(lists.flat())];
}

function orderedUnion(
  offered: readonly string[],
  chosen: readonly string[],
  order: readonly string[],
): string[] {
  const all = union(offered, chosen);
  return [...order.filter((value) => all.includes(value)), ...all.filter((value) => !order.includes(value))];
}
